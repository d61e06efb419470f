/** The promise's result, or an error if it takes longer. The promise itself goes on in the background. */
export const settleWithin = async <T>(promise: PromiseLike<T>, ms: number, makeError: () => Error): Promise<T> => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeout = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(makeError()), ms);
  });
  try {
    return await Promise.race([promise, timeout]);
  } finally {
    clearTimeout(timer);
  }
};
