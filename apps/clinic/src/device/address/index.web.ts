/**
 * Rewrites the current history entry without navigating, and keeps its state.
 */
export const showAddress = (path: string) => history.replaceState(history.state, '', path);
