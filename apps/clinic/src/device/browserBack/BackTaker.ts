/** Something open over the page, such as a dialog, which the back button closes first. */
export type BackTaker = { isOpen: () => boolean; takeBack: () => void };
