/**
 * Stands for a part of a package that `deadWeight.js` leaves out. Whoever calls, draws or makes something of it learns
 * which part that is. `names` are those that a package hands on with `export *`.
 */
module.exports = (part, names = []) => {
  function missing() {
    throw new Error(`${part} is left out of this build. Take it off the list in deadWeight.js to use it.`);
  }
  for (const name of names) missing[name] = missing;
  // Whatever is read from it is just as missing, but for what JavaScript itself looks up: symbols, and `then` for
  // `await`.
  const anything = new Proxy(missing, {
    get: (_, name) => (typeof name === 'symbol' || name === 'then' ? undefined : anything),
  });
  return anything;
};
