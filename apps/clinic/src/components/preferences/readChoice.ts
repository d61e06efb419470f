/** The stored option, or the first one if a newer version has stored one that this version doesn't know. */
export const readChoice = <Value extends string>(options: readonly { value: Value }[], stored: Value) =>
  (options.find(({ value }) => value === stored) ?? options[0])?.value ?? stored;
