/** Keeps one result for each combination of arguments. */
export const memoize = <Arguments extends unknown[], Result>(make: (...args: Arguments) => Result) => {
  const made = new Map<string, Result>();
  return (...args: Arguments): Result => {
    // Arguments are told apart by their JSON text alone, so they must be values that JSON can
    // express.
    const key = JSON.stringify(args);
    const known = made.get(key);
    // An undefined result is made anew on each call.
    if (known !== undefined) return known;
    const fresh = make(...args);
    made.set(key, fresh);
    return fresh;
  };
};
