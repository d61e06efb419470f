import type { StoredValue } from '@quorvelane/domain/upload';

type Item = { linkId?: unknown; answer?: unknown; item?: unknown };
type Response = Item & { status?: unknown };

/** Tolerates malformed answers: whatever a device has sent must not stop the uploads of others. */
const itemsOf = (parent: Item | null): Item[] =>
  Array.isArray(parent?.item) ? parent.item.filter((item) => typeof item === 'object' && item) : [];

const parse = (response: StoredValue): Response | null => {
  try {
    return JSON.parse(String(response));
  } catch {
    return null;
  }
};

const answersIn = (parent: Item | null): [unknown, unknown][] =>
  itemsOf(parent).flatMap((item) => [[item.linkId, item.answer], ...answersIn(item)]);

/** A device that saves a choice again leaves out its label, also where nobody touched it. */
const withoutLabels = (answer: unknown): string | undefined =>
  JSON.stringify(answer, (name, value) => (name === 'display' ? undefined : value));

/**
 * The answers of a patient's form are one value. On a tablet the patient may give some while the desk adds others, both
 * without a network: so a device replaces only those answers that differ from what it `knew`.
 */
export const mergeAnswers = (sent: StoredValue, knew: StoredValue, stored: StoredValue): StoredValue => {
  const response = parse(sent);
  if (knew === stored || itemsOf(response).length === 0) return sent;
  const [known, kept] = [parse(knew), parse(stored)];
  const before = new Map(answersIn(known));
  const current = new Map(answersIn(kept));
  const mergeItems = (parent: Item | null): Item[] =>
    itemsOf(parent).map(({ answer, item, ...question }) => {
      const isTouched = withoutLabels(answer) !== withoutLabels(before.get(question.linkId));
      // Where it is undefined, `JSON.stringify` leaves it out.
      const own = isTouched ? answer : current.get(question.linkId);
      return { ...question, answer: own, ...(item !== undefined && { item: mergeItems({ item }) }) };
    });
  // Who leaves a form half filled in has not undone what another device has completed.
  const status = response?.status === known?.status ? (kept?.status ?? response?.status) : response?.status;
  return JSON.stringify({ ...response, status, item: mergeItems(response) });
};
