/** Memoises a function: one result for each combination of arguments. */
export const remember = <Arguments extends unknown[], Result>(make: (...given: Arguments) => Result) => {
  const made = new Map<string, Result>();
  return (...given: Arguments): Result => {
    const key = JSON.stringify(given);
    const known = made.get(key);
    if (known !== undefined) return known;
    const fresh = make(...given);
    made.set(key, fresh);
    return fresh;
  };
};
