/** Remote flags that this build switches on by itself, where no service does. */
export const localFlags: ReadonlySet<string> = new Set(
  (process.env.EXPO_PUBLIC_FLAGS ?? '').split(/[\s,]+/).filter(Boolean),
);
