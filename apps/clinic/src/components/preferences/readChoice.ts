/** A newer version may have stored what this one doesn't know: the first option is what it then does. */
export const readChoice = <Value extends string>(options: readonly { value: Value }[], stored: Value) =>
  (options.find(({ value }) => value === stored) ?? options[0])?.value ?? stored;
