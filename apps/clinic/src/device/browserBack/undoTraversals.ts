/** How long a move may take. `history.go` reports nothing when it leads nowhere. */
const MOVE_LIMIT_MS = 300;

/**
 * For browsers in which the back button can't be cancelled: the application hears of it only when the page has changed.
 * So the navigation is undone before the router learns of it, and then the press is handled.
 */
export const undoTraversals = (isTaken: () => boolean, take: () => void) => {
  const { history } = globalThis;
  let place: number = history.state?.place ?? 0;
  let isOurMove = false;
  let isReturning = false;

  // Numbers the entries of the history: its events tell neither how far the page went nor in which direction.
  const number = (name: 'pushState' | 'replaceState', steps: number) => {
    const change = history[name].bind(history);
    history[name] = (state, unused, url) => {
      place += steps;
      change({ ...state, place }, unused, url);
    };
  };
  number('pushState', 1);
  number('replaceState', 0);
  const go = history.go.bind(history);
  history.go = (steps) => {
    isOurMove = true;
    setTimeout(() => {
      isOurMove = false;
    }, MOVE_LIMIT_MS);
    go(steps);
  };

  globalThis.addEventListener('popstate', (event) => {
    const arrival: number | undefined = event.state?.place;
    if (isReturning) {
      isReturning = false;
      event.stopImmediatePropagation();
      take();
    } else if (arrival !== undefined && arrival !== place && !isOurMove && isTaken()) {
      isReturning = true;
      event.stopImmediatePropagation();
      go(place - arrival);
    } else {
      isOurMove = false;
      place = arrival ?? place;
    }
  });
};
