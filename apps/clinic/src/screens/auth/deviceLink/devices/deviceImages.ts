/**
 * Maps system and client names to bundled icons by the start of the name. Both lookups share
 * `find` and give undefined for an unknown name, in which case the label shows no picture.
 */
const SYSTEMS = {
  android: require('#assets/device-icons/os-android.png'),
  chromeos: require('#assets/device-icons/os-chromeos.png'),
  ios: require('#assets/device-icons/os-ios.png'),
  ipados: require('#assets/device-icons/os-ipados.png'),
  linux: require('#assets/device-icons/os-linux.png'),
  macos: require('#assets/device-icons/os-macos.png'),
  windows: require('#assets/device-icons/os-windows.png'),
};
/**
 * Keys must be lower case without spaces, like the folded name. No key here begins another, so
 * their order doesn't matter; a new one should keep it that way.
 */
const CLIENTS = {
  brave: require('#assets/device-icons/browser-brave.png'),
  chrome: require('#assets/device-icons/browser-chrome.png'),
  edge: require('#assets/device-icons/browser-edge.png'),
  firefox: require('#assets/device-icons/browser-firefox.png'),
  opera: require('#assets/device-icons/browser-opera.png'),
  quorvelane: require('#assets/device-icons/app-quorvelane.png'),
  safari: require('#assets/device-icons/browser-safari.png'),
  samsung: require('#assets/device-icons/browser-samsung.png'),
};

/** Finds the image whose key begins the name: `samsung` for "Samsung Internet", `chromeos` for "Chrome OS". */
const find = (images: Readonly<Record<string, number>>, name: string) => {
  // "Mac OS X" becomes "macosx", which begins with `macos`, so trailing words or versions don't
  // prevent a match.
  const folded = name.toLowerCase().replaceAll(' ', '');
  return Object.entries(images).find(([key]) => folded.startsWith(key))?.[1];
};

/** Small marks, drawn for this list. */
export const systemImage = (name: string) => find(SYSTEMS, name);
export const clientImage = (name: string) => find(CLIENTS, name);
