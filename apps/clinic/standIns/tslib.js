/** Stands for TypeScript's helpers in browsers, which know the syntax that these make up for. */
export const __assign = Object.assign;

export const __rest = (source, names) => {
  const rest = { ...source };
  for (const name of names) delete rest[name];
  return rest;
};

export const __spreadArray = (start, end) => [...start, ...end];
