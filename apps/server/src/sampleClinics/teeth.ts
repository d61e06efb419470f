/*
 * Chooses which teeth a treatment is for. Tooth ids are grouped once by the last two digits, and
 * `pickTeeth` takes a run from one group and marks it in the patient's `treatedTeeth`, so later
 * treatments prefer other teeth.
 */
import { Constants, type Enum } from '@quorvelane/domain/enums';
import type { ToothPlace } from './content/services.ts';
import type { Draft } from './draft.ts';
import type { Patient } from './patients.ts';

type ToothId = Enum<'ToothId'>;

/**
 * Keeps the order of the enum, on which finding neighbours by index depends.
 */
const teeth = (pattern: RegExp) => Constants.public.Enums.ToothId.filter((id) => pattern.test(id));

const TEETH: Readonly<Record<ToothPlace, readonly ToothId[]>> = {
  front: teeth(/[1-4][1-3]$/),
  back: teeth(/[1-4][4-7]$/),
  any: teeth(/[1-4][1-7]$/),
  wisdom: teeth(/[1-4]8$/),
  milk: teeth(/[5-8][1-5]$/),
};

/** Neighbours in one quarter of the mouth. The first of them hasn't been treated yet, if there is such a one. */
export const pickTeeth = (
  { random }: Draft,
  place: ToothPlace,
  count: number,
  { treatedTeeth }: Patient,
): ToothId[] => {
  const untreated = TEETH[place].filter((tooth) => !treatedTeeth.has(tooth));
  const first = random.pick(untreated.length > 0 ? untreated : TEETH[place]);
  const from = TEETH[place].indexOf(first);
  // The run stops where the quarter changes: in a list that goes 16, 17, 21, asking for three from
  // 16 gives two. Callers must count what they get.
  const picked = TEETH[place].slice(from, from + count).filter((tooth) => tooth.at(-2) === first.at(-2));
  for (const tooth of picked) treatedTeeth.add(tooth);
  return picked;
};
