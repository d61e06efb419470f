import { Constants, type Enum } from '@quorvelane/domain/enums';

/** "Tooth", the digit of the quadrant (5 to 8 in the primary dentition), and the place counted from the midline. */
export type ToothId = Enum<'ToothId'>;
export type ToothNumberingSystem = Enum<'tooth_numbering_system'>;
export type Dentition = 'both' | 'primary' | 'permanent';

/** All teeth, quadrant by quadrant, each from the midline outwards. */
export const toothIds: readonly ToothId[] = Constants.public.Enums.ToothId;

const quadrantOf = (tooth: ToothId) => Number(tooth.charAt(5));
const placeOf = (tooth: ToothId) => Number(tooth.charAt(6));

export const isPrimaryToothId = (tooth: ToothId) => quadrantOf(tooth) >= 5;
export const isUpperToothId = (tooth: ToothId) => [1, 2, 5, 6].includes(quadrantOf(tooth));

export const isInDentition = (tooth: ToothId, dentition: Dentition) =>
  dentition === 'both' || isPrimaryToothId(tooth) === (dentition === 'primary');

export const permanentToothIds: readonly ToothId[] = toothIds.filter((tooth) => !isPrimaryToothId(tooth));
export const primaryToothIds: readonly ToothId[] = toothIds.filter(isPrimaryToothId);
export const upperToothIds: readonly ToothId[] = toothIds.filter(isUpperToothId);
export const lowerToothIds: readonly ToothId[] = toothIds.filter((tooth) => !isUpperToothId(tooth));

const writeAll = (write: (tooth: ToothId) => string) =>
  Object.fromEntries(toothIds.map((tooth) => [tooth, write(tooth)])) as Readonly<Record<ToothId, string>>;

/**
 * The Universal Numbering System counts along the upper arch from the patient's right, and back along the lower one.
 */
const universalNumber = (tooth: ToothId) => {
  const isPrimary = isPrimaryToothId(tooth);
  const length = isPrimary ? 5 : 8;
  const quadrant = (quadrantOf(tooth) - 1) % 4;
  const isTowardsMidline = quadrant % 2 === 0;
  const number = quadrant * length + (isTowardsMidline ? length + 1 - placeOf(tooth) : placeOf(tooth));
  return isPrimary ? String.fromCharCode(64 + number) : String(number);
};

const PALMER_MARKS = ['┘', '└', '┌', '┐'] as const;
/** A quadrant's corner of the cross that Palmer's notation draws between them, as one looks at the patient. */
export type PalmerMark = (typeof PALMER_MARKS)[number];

const palmerCode = (tooth: ToothId) =>
  `${PALMER_MARKS[(quadrantOf(tooth) - 1) % 4]}${isPrimaryToothId(tooth) ? ' ABCDE'[placeOf(tooth)] : placeOf(tooth)}`;

/** Each tooth's number in each system, in western digits. */
export const toothNumberBySystem: Readonly<Record<ToothNumberingSystem, Readonly<Record<ToothId, string>>>> = {
  iso_3950: writeAll((tooth) => tooth.slice('Tooth'.length)),
  uns: writeAll(universalNumber),
  palmer: writeAll(palmerCode),
};
