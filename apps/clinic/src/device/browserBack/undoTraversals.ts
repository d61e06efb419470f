/** A move that goes nowhere is reported by no event. */
const MOVE_LIMIT_MS = 300;

/**
 * A press on the back button that could not be cancelled is heard of only when the page has changed. The way back is
 * made undone before anybody else learns of it, and then the press is taken.
 */
export const undoTraversals = (isTaken: () => boolean, take: () => void) => {
  const { history } = globalThis;
  let place: number = history.state?.place ?? 0;
  let isOurMove = false;
  let isReturning = false;

  // The events tell neither how far the page went nor in which direction.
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
