/** One press of a physical key. */
export type KeyPress = {
  key: string;
  /** The key's place, the same on every layout: "KeyK". */
  code: string;
  ctrlKey: boolean;
  metaKey: boolean;
  altKey: boolean;
  shiftKey: boolean;
  repeat: boolean;
  defaultPrevented: boolean;
  preventDefault: () => void;
};

export type Keyboard = {
  /** Undefined on devices whose keys don't reach the application. */
  listen:
    | ((listeners: {
        onDown: (press: KeyPress) => void;
        onUp: (press: KeyPress) => void;
        onLeave: () => void;
        /** Hears also the presses that what has the focus deals with, and before it does: Enter on a button. */
        isFirst?: boolean;
      }) => () => void)
    | undefined;
  platform: 'mac' | 'windows' | 'linux' | 'phone';
  /** Whether what is typed goes into a field. */
  isTyping: () => boolean;
  /** Whether a dialog or a menu lies over the screen. */
  isLayerOpen: () => boolean;
  /** What is printed on the keys, by their place; null where nobody can tell. */
  readLayout: () => Promise<ReadonlyMap<string, string> | null>;
};
