import { setTimeout } from 'node:timers/promises';

/** Longer than the work takes unless many wait for theirs, and far shorter than the application waits. */
const ANSWER_MS = 5000;

/**
 * Thousands may share a network with somebody who asks for hundreds, and can't be told from them. But nobody can make up
 * accounts. So once a network has asked for too much, work is done only for those whom the server knows: they get in at
 * their first try, however many others ask. Everybody waits equally long, so that the time doesn't tell who is known:
 * `pause` takes as long as the work would, also when many wait for theirs.
 */
export const inCrowd = async <T>(
  isKnown: boolean,
  work: () => Promise<T>,
  pause: () => Promise<undefined>,
): Promise<T | undefined> => {
  const answerAt = setTimeout(ANSWER_MS, undefined, { ref: false });
  try {
    return await (isKnown ? work() : pause());
  } finally {
    await answerAt;
  }
};
