/*
 * Shows a lead, a radio group with the two bases and a note on what the choice affects. It is
 * controlled: the selection comes in as `paidBasis`, and a press only reports the new value.
 */
import { View } from 'react-native';
import { RadioGroup } from '#/components/RadioGroup';
import { Text } from '#/components/Text';
import type { PaidBasis } from './usePaidBasis';

/**
 * Sets the order of the radios, and each value also looks up its texts in `copy`.
 */
const BASES = ['paidAt', 'work'] as const;

export type PaidBasisOptionsProps = {
  testID: string;
  title: string;
  lead: string;
  /**
   * Needs texts for both bases, as both are offered whichever is chosen.
   */
  copy: Readonly<Record<PaidBasis, { title: string; description: string }>>;
  paidBasis: PaidBasis;
  onPaidBasisChange: (basis: PaidBasis) => void;
};

/** Explains both ways to count what was paid in a period, and chooses one. */
export const PaidBasisOptions = ({
  testID,
  title,
  lead,
  copy,
  paidBasis,
  onPaidBasisChange,
}: PaidBasisOptionsProps) => (
  <View testID={testID} className="gap-3">
    <Text className="text-sm text-typography-600">{lead}</Text>
    <RadioGroup
      label={title}
      value={paidBasis}
      options={BASES.map((value) => ({ value, label: copy[value].title, description: copy[value].description }))}
      onChange={onPaidBasisChange}
      className="gap-2"
      testID={`${testID}-basis`}
    />
    <Text className="text-typography-500 text-xs">يغيّر هذا الإعداد أرقام البطاقات فقط، ولا يغيّر قائمة الدفعات.</Text>
  </View>
);
