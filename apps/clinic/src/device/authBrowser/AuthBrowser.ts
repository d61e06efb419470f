export type AuthBrowser = {
  /** Where a provider sends people back to; in a browser to the given page. */
  returnAddress: (path: string) => string;
  /**
   * Shows a provider's page. Answers the address on which it ended; "redirected" where the page takes this one's place
   * and the application is started anew by the return; null when the person gave up. `onBack` is called when a browser
   * then goes back to this page as it was left.
   */
  open: (url: string, onBack?: () => void) => Promise<string | 'redirected' | null>;
};
