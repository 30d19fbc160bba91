using System;
using System.Collections.Generic;

namespace Shop.Orders
{
    public enum OrderState { Open, Paid, Shipped }

    public interface IPriced
    {
        decimal Price { get; }
    }

    /// <summary>One kind of goods and how many of it.</summary>
    public struct OrderLine : IPriced
    {
        public string Article;
        public int Count;
        public decimal UnitPrice;

        public decimal Price
        {
            get { return Count * UnitPrice; }
        }
    }

    public delegate void OrderChanged(Order order, OrderState before);

    /// <summary>What a customer has ordered.</summary>
    public class Order : IPriced
    {
        private readonly List<OrderLine> lines = new List<OrderLine>();
        private OrderState state;

        public event OrderChanged Changed;

        public Order(string customer)
        {
            Customer = customer;
        }

        public string Customer { get; private set; }

        public decimal Price
        {
            get
            {
                decimal sum = 0;
                foreach (OrderLine line in lines)
                    sum += line.Price;
                return sum;
            }
        }

        public OrderState State
        {
            get { return state; }
            set
            {
                OrderState before = state;
                state = value;
                if (Changed != null && before != value)
                    Changed(this, before);
            }
        }

        public void Add(string article, int count, decimal unitPrice)
        {
            OrderLine line = new OrderLine();
            line.Article = article;
            line.Count = count;
            line.UnitPrice = unitPrice;
            lines.Add(line);
        }
    }
}
