import { mergeLists, type Versions } from '@quorvelane/domain/mergeLists';

/** A questionnaire, a question or one of its options. */
type Part = Record<string, unknown>;
/** What was changed twice in different ways, as it is kept and as it is not. */
type Conflict = { kept: Part; lost: Part };

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** The lists whose entries are merged one by one. All others, such as conditions, count as a whole. */
const KEYS: Record<string, (entry: Part) => unknown> = {
  item: ({ linkId }) => linkId,
  answerOption: ({ valueCoding, valueString }) => (valueCoding as Part | undefined)?.code ?? valueString,
};

/** Tolerates malformed questionnaires: whatever a device has sent must not stop the uploads of others. */
const partsOf = (list: unknown): Part[] =>
  Array.isArray(list) ? list.filter((entry) => typeof entry === 'object' && entry) : [];

/**
 * Merges two corrections of one questionnaire: each keeps its questions, options and wordings. `mine` is the later one,
 * which counts where both have changed the same.
 */
export const mergeQuestionnaires = (versions: Versions<Part>): { merged: Part; conflicts: Conflict[] } => {
  const conflicts: Conflict[] = [];
  const merge = ({ before, mine, theirs }: { before: Part | undefined; mine: Part; theirs: Part }): Part => {
    let isChangedTwice = false;
    const mergeField = (name: string): unknown => {
      const [was, my, their] = [before?.[name], mine[name], theirs[name]];
      if (isSame(my, their) || isSame(their, was)) return my;
      if (isSame(my, was)) return their;
      const keyOf = KEYS[name];
      if (keyOf && my && their) {
        return mergeLists(
          { before: partsOf(was), mine: partsOf(my), theirs: partsOf(their) },
          { keyOf, mergeEntries: merge },
        );
      }
      isChangedTwice = true;
      return my;
    };
    const names = new Set([...Object.keys(mine), ...Object.keys(theirs)]);
    // Where a value is undefined, `JSON.stringify` leaves it out.
    const merged = Object.fromEntries([...names].map((name) => [name, mergeField(name)]));
    if (isChangedTwice) conflicts.push({ kept: merged, lost: theirs });
    return merged;
  };
  return { merged: merge(versions), conflicts };
};
