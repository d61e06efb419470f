import { observable } from '@legendapp/state';

/*
 * What expires on the server, such as codes, expires by its clock, and the device's may be wrong. So the server's time
 * is computed from the `Date` header of its answers, in whole seconds, and from `performance.now()`, which nobody can
 * set. That may stand still while the device sleeps; the next answer corrects it.
 */

const HEADER_STEP_MS = 1000;

/** The bounds of the server's time minus `performance.now()`; each answer narrows them. */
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

/** A fetch that reads the server's time from its answers. */
export const timeTellingFetch: typeof fetch = async (input, init) => {
  const askedAt = performance.now();
  const answer = await fetch(input, init);
  readTime(answer, askedAt);
  return answer;
};

/**
 * The server's time. It may be about a second ahead but not behind: a code that has just expired must not be called
 * valid. Before the first answer it is the device's time.
 */
export const serverNow = (): number => {
  const lead = serverLead$.peek();
  return lead ? performance.now() + lead.most : Date.now();
};
