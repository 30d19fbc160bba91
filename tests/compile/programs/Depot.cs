// A program whose output tells when a command has changed what it does: run_csharp tries the commands on it.
using System;
using System.Collections.Generic;
using System.Linq;

namespace Depot
{
    public interface IPriced
    {
        int Price { get; }
        string Label(int width);
    }

    public enum Size { Small, Large = 4, Huge }

    public struct Place
    {
        public int Shelf, Row;
        public Place(int shelf, int row) { Shelf = shelf; Row = row; }
        public int Sum { get { return Shelf * 10 + Row; } }
        public void Move(int rows) { Row += rows; }
    }

    public class Article : IPriced
    {
        private static int width = 3;
        private static int area = width * 2;
        protected string name;
        private int price, changes;

        public Article(string name, int price)
        {
            this.name = name;
            this.price = price;
        }

        public event EventHandler Changed;

        public string Name { get { return name; } }

        public int Price
        {
            get { return price; }
            set
            {
                price = value;
                changes++;
                if (Changed != null) Changed(this, EventArgs.Empty);
            }
        }

        /// <summary>Half of the price, from the same field.</summary>
        public int Half
        {
            get { return price / 2; }
            set { price = value * 2; }
        }

        public int Changes { get { return changes; } }

        public virtual string Label(int width)
        {
            return name.PadLeft(width + area, '.') + price;
        }

#if TRACE_PRICES
        public virtual int Discount(int percent) { return 0; }
#else
        public virtual int Discount(int percent) { return price * percent / 100; }
#endif

        public override string ToString() { return "<" + name + ">"; }
    }

    public class Book : Article
    {
        private readonly int pages;

        public Book(string name, int pages) : base(name, pages / 10) { this.pages = pages; }

        public override int Discount(int percent) { return base.Discount(percent) + pages % 7; }

        public override string Label(int width) { return base.Label(width) + "p" + pages; }
    }

    public class Numbers
    {
        private int last;

        public int Next() { return ++last; }

        public bool Read(out int value)
        {
            value = Next();
            return value < 9;
        }
    }

    public static class Program
    {
        // The index at which the loop was left
        static int IndexOf(int[] values, int wanted)
        {
            int i;
            for (i = 0; i < values.Length; i++)
            {
                if (values[i] == wanted)
                    break;
            }
            return i;
        }

        static int Moved(Place place)
        {
            int before = place.Sum;
            place.Move(2);
            place.Shelf++;
            return before * 100 + place.Sum;
        }

        static string Later(int[] values)
        {
            int limit = 3;
            int count = 0;
            IEnumerable<int> above = values.Where(n => n > limit);
            Action up = delegate { count++; };
            up();
            limit = 5;
            int found = above.Count();
            up();
            return found + "/" + count;
        }

        static int InOrder(Numbers numbers)
        {
            int first = numbers.Next() * 10 + numbers.Next();
            int value;
            while (numbers.Read(out value))
                first += value;
            return first * 2 + value;
        }

        static string Describe(int id, Size size)
        {
            string text = new { id = id, half = id / 2 }.ToString();
            switch (size)
            {
                case Size.Small:
                    text += "s";
                    break;
                case Size.Large:
                    if (id > 3)
                        text += "big";
                    else
                        text += "l";
                    break;
                default:
                    text += (int)size;
                    break;
            }
            return text;
        }

        static void Main()
        {
            int[] values = { 4, 8, 5, 3, 9 };
            Article book = new Book("Sea", 230);
            string log = "";
            book.Changed += (sender, e) => log += sender;
            book.Price = 40;
            book.Half += 5;
            IPriced priced = book;
            Console.WriteLine(priced.Label(2) + " " + priced.Price + " " + book.Changes + log + book.Discount(10));
            Console.WriteLine(IndexOf(values, 5) + " " + Moved(new Place(1, 2)) + " " + Later(values));
            Console.WriteLine(InOrder(new Numbers()) + Describe(5, Size.Large) + Describe(2, Size.Large) + Describe(2, Size.Huge));
        }
    }
}
