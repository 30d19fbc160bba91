class C<T> : B<T>, I where T : class, new() {
  /// doc
  [A("x")] int? a = 1 < 2, b; // c
  string s = @"a
""b"; char c = '\'';
#region R
  event E F = delegate { };
#endregion
  int this[int i] { get { return 0x1F; } }
}
