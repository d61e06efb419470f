import type { OrdinalFormatter } from '#/utils/arabicOrdinal';
import type { BoundaryMarker } from './dayProfile';

const HEADS: Readonly<Record<BoundaryMarker['kind'], string>> = {
  'day-start': 'بداية وقت',
  'day-end': 'نهاية وقت',
  'period-start': 'بداية فترة',
  'period-end': 'نهاية فترة',
};

/** The parts of a label before and after the owner of the hours: "بداية فترة" and "الثانية". */
export const boundaryLabelParts = (
  { kind, period }: Pick<BoundaryMarker, 'kind' | 'period'>,
  ordinal: OrdinalFormatter,
) => ({
  head: HEADS[kind],
  tail: kind === 'period-start' || kind === 'period-end' ? ordinal(period, { gender: 'feminine' }) : '',
});

/** The label for the clinic's hours, as in "بداية فترة الدوام الثانية". */
export const boundaryLabelText = (...args: Parameters<typeof boundaryLabelParts>) => {
  const { head, tail } = boundaryLabelParts(...args);
  return [head, 'الدوام', tail].join(' ').trim();
};
