extern alias Other;
using System;
using global::System.Collections.Generic;
using Map = System.Collections.Generic.Dictionary<string, System.Collections.Generic.List<int>>;
[assembly: CLSCompliant(true)]
[module: X]
#pragma warning disable 1591, 0168 // don't
#line 200 "x.cs"
#warning don't panic "
[Serializable, Obsolete("don't, [really]", false)]
public abstract partial class @class<[A] TIn, T> : Base<Map, int[]>, System.IDisposable, IComparable<T>
    where TIn : struct, IConvertible where T : @class<int, T>, new()
{
    public const string A = "a,b;}", B = @"c""{
        ;";
    private static readonly char[] chars = { ',', ';', '"', '\'', '}', '\\' }, more;
    [NonSerialized] protected internal volatile int? count = 1 < 2 ? 3 : 4;
    unsafe int*[] p; int[][,] a = new int[2][,]; int?[] q;
    Func<int, Func<string, bool>> f = x => y => { if (x > 1) return y == "}"; return false; };
    object o = new { A = 1, B = new[] { 1, 2 } }, u = typeof(Dictionary<,>);
    bool b1 = (1 < 2) == (3 > 2), b2 = a < b, b3 = c > d, b4 = e < f, b5 = g;
    int sh = 1 >> 2, sl = 8 >> 1;
    static @class() { }
    protected @class(int a, string b = "x,)", params object[] rest) : this(delegate(int i) { return i; }, (x, y) => { var z = new int[] { 1 }; }) { }
    extern ~@class();
    [DllImport("x", EntryPoint = "y"), PreserveSig] [return: MarshalAs(UnmanagedType.Bool)]
    public static extern bool Call([In, Out] ref int x, [MarshalAs(UnmanagedType.LPArray, SizeConst = 2)] out byte[] y, __arglist);
    public abstract int Abs { get; protected set; }
    public virtual T this[int i, params string[] rest] { [X] get { return default(T); } [Y("}")] internal set { } }
    IEnumerator<T> IEnumerable<T>.GetEnumerator() { yield return default(T); }
    int IList<T>.Count { get { return 0; } }
    event EventHandler<EventArgs> INotify.Changed { add { lock (this) { } } remove { } }
    public event EventHandler E1, E2;
    public static event Action<int, string> E3 = delegate { }, E4 = (a, b) => { };
    public static bool operator true(@class<TIn, T> x) { return true; }
    public static bool operator false(@class<TIn, T> x) { return true; }
    public static @class<TIn, T> operator ++(@class<TIn, T> x) { return x; }
    public static bool operator <=(@class<TIn, T> x, int y) { return true; }
    public static @class<TIn, T> operator >>(@class<TIn, T> x, int y) { return x; }
    public static explicit operator List<T>(@class<TIn, T> x) { return null; }
    public static implicit operator @class<TIn, T>(int[] x) { return null; }
    async Task<int> Run() { await Task.Delay(1); return 1; }
    public static async void Go<K, V>(Dictionary<K, List<V>> d) where K : class where V : struct { }
    partial void OnX(int i);
    partial void OnX(int i) { }
    public int get, set, value, partial, where;
    int where2() { var q = from x in y where x > 1 orderby x select new { x }; return 0; }
    unsafe void Fix() { fixed (int* p = &x) { *p = 1; } int* q = stackalloc int[3]; unsafe { } const int z = 1; using (var s = new S()) { } }
    new public class Nested { protected internal enum E : long { A = 1 << 2, [X] B = A | (1 < 2 ? 1 : 0), C, } ; }
    delegate TResult Conv<in TArg, out TResult>(TArg a) where TArg : class;
    dynamic dyn; decimal m = 1.5m; double d = .5e-3; ulong ul = 0xFFUL; int neg = -1;
    string s1 = "http://x.y/*no*/"; // comment }
    /* } */ string s2 = @"\";
    Dictionary<string, int> dict = new Dictionary<string, int> { { "a", 1 }, { "b", 2 } }, dict2;
    void M(int a = 1, double b = -2.0, DayOfWeek c = DayOfWeek.Monday | DayOfWeek.Friday, string s = null) { }
}
[StructLayout(LayoutKind.Explicit, Size = 4)]
public unsafe struct S { [FieldOffset(0)] public fixed char name[30]; public fixed byte x[N * 2], y[2]; private int z; }
interface IX<in T, out U> : IA<T>, IB { U Get(T t); new int P { get; set; } event EventHandler E; int this[int i] { get; } void N<V>() where V : T; }
namespace A.B { namespace C { using D; class E { } } }
public delegate void Handler(object sender, EventArgs e);
static class Ext { public static int Len(this string s) { return s.Length; } }
enum Empty { }
enum Flags : byte { A }
