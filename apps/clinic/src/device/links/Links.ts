export type Links = {
  /** The address that launched the application, if one did. */
  initial(): Promise<string | null>;
  /** Calls the listener with every address that is opened while the application runs; returns the remover. */
  subscribe(listener: (url: string) => void): () => void;
  /** Hands an address to the system: a page, or another application's own scheme. Rejects when it is refused. */
  open(url: string): Promise<void>;
  /**
   * The same, but a browser shows the page in this one's place: a new tab would be blocked where the server was asked
   * for the address first. What answers with a file is saved, and this page stays.
   */
  openHere(url: string): Promise<void>;
};
