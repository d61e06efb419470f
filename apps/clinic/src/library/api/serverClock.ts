import { observable } from '@legendapp/state';

/*
 * What ends on the server ends by its clock, whatever the device's clock says or is set to. The server's answers tell
 * the time in whole seconds; between them counts a clock that nobody can set. That one may stand still while the device
 * sleeps, until the first answer after it.
 */

const HEADER_STEP_MS = 1000;

/** By how much the server's time can be ahead of `performance.now()`; each answer narrows it. */
export const serverLead$ = observable<{ least: number; most: number } | null>(null);

const readTime = (answer: Response, askedAt: number) => {
  const time = Date.parse(answer.headers.get('date') ?? '');
  if (Number.isNaN(time)) return;
  const least = time - performance.now();
  const most = time + HEADER_STEP_MS - askedAt;
  const known = serverLead$.peek();
  if (!known || least > known.most || most < known.least) serverLead$.set({ least, most });
  else if (least > known.least || most < known.most) {
    serverLead$.set({ least: Math.max(least, known.least), most: Math.min(most, known.most) });
  }
};

/** A fetch that learns the time from what the server answers. */
export const timeTellingFetch: typeof fetch = async (input, init) => {
  const askedAt = performance.now();
  const answer = await fetch(input, init);
  readTime(answer, askedAt);
  return answer;
};

/**
 * The server's time, at most about a second early: a code must not be called valid when it has just ended. Before the
 * first answer it is the device's.
 */
export const serverNow = (): number => {
  const lead = serverLead$.peek();
  return lead ? performance.now() + lead.most : Date.now();
};
