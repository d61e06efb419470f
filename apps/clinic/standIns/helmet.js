/** Stands for the router's way to write a page's title and descriptions. No screen writes any. */
export const HelmetProvider = ({ children }) => children;
