/** What is open over the page, and closes before the page is left. */
export type BackTaker = { isOpen: () => boolean; takeBack: () => void };
