export type ScreenReader = {
  /**
   * Calls the listener with whether the screen is read aloud, now and at every change; returns the remover. Undefined
   * in browsers, which tell nobody.
   */
  subscribe: ((listener: (isOn: boolean) => void) => () => void) | undefined;
};
