/*
 * Renders a row of toggles that configure the week grid. The choices table is the single source:
 * its keys give the toggles, their testIDs and the fields of Chosen.
 */
import { type Dispatch, memo, type SetStateAction } from 'react';
import { View } from 'react-native';
import { QuickActionPillSegmentedToggle } from '#/components/pills/QuickActionPillSegmentedToggle';

/**
 * Keys that look like integers are enumerated in ascending order, whatever order they are written
 * in.
 */
const choices = {
  direction: { label: 'الاتجاه', options: { rtl: 'من اليمين', ltr: 'من اليسار' } },
  columns: { label: 'الأعمدة', options: { '1': '1', '3': '3', '7': '7' } },
  days: { label: 'الأيام', options: { all: 'كلّها', open: 'بلا الجمعة' } },
  hours: { label: 'الساعات', options: { all: 'كلّها', open: '8 – 20' } },
  amount: { label: 'عناصر الأسبوع', options: { '20': '20', '600': '600' } },
};
type Choice = keyof typeof choices;

/**
 * Values are plain strings, numbers included, so readers must convert "600" themselves.
 */
export type Chosen = Record<Choice, string>;

type Props = { chosen: Chosen; onChange: Dispatch<SetStateAction<Chosen>> };

/**
 * The updater form merges into the latest state, so changing one choice keeps the others.
 */
export const WeekChoices = memo(({ chosen, onChange }: Props) => (
  <View className="flex-row flex-wrap gap-3">
    {(Object.keys(choices) as Choice[]).map((name) => (
      <QuickActionPillSegmentedToggle
        key={name}
        testID={`week-${name}`}
        label={choices[name].label}
        value={chosen[name]}
        onChange={(value) => onChange((former) => ({ ...former, [name]: value }))}
        options={Object.entries(choices[name].options).map(([value, label]) => ({ value, label }))}
      />
    ))}
  </View>
));
