/*
 * Shows one measure per clinic member as a ring, and offers the menu that picks the measure. The
 * two components don't know of each other: the menu writes
 * `insightsOptions.doctorPerformanceMode`, and the ring reads it. The rows already hold the three
 * measures as columns, so a switch only picks another column.
 */
import { useValue } from '@legendapp/state/react';
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { useChartColors } from '#/components/charts/useChartColors';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { SensitiveArea } from '#/components/sensitive/SensitiveText';
import { getFullName } from '#/utils/getFullName';
import { useInsightsFigures } from '../figures/useInsightsFigures';
import { type DoctorPerformanceMode, insightsOptions } from '../insightsOptions';
import { MoneyShares } from './MoneyShares';

/** What each member brought to the clinic, or got from it. */
export function DoctorPerformance() {
  const { doctorPerformance, currency } = useInsightsFigures();
  const mode = useValue(insightsOptions.doctorPerformanceMode);
  const colorOf = useChartColors();
  // Owners, and who wasn't paid, have no part in what was paid.
  const members = doctorPerformance.filter((row) => mode !== 'doctor_profit' || row.doctor_profit);
  // `mode` doubles as the name of the column to read. Colours are numbered after the filter, so a
  // member's colour can change with the measure. Percentages appear for the clinic's profit alone.
  return (
    <SensitiveArea>
      <MoneyShares
        currency={currency}
        showPercentages={mode === 'org_profit'}
        shares={members.map((row, index) => ({
          name: getFullName(row) || 'المالك',
          value: row[mode] ?? 0,
          color: colorOf(index),
        }))}
      />
    </SensitiveArea>
  );
}

/**
 * The labels of the measures, in the order of the menu. The record type makes a new mode without a
 * label a type error.
 */
const MEASURES: Record<DoctorPerformanceMode, string> = {
  org_profit: 'ربح معالجاتهم',
  total_collected: 'دفعات مرضاهم',
  doctor_profit: 'المدفوع لهم',
};

/**
 * Narrows the plain string that the menu reports, so that it can be stored as a mode.
 */
const isMeasure = (key: string): key is DoctorPerformanceMode => key in MEASURES;

export function DoctorPerformanceModeMenu() {
  const mode = useValue(insightsOptions.doctorPerformanceMode);
  return (
    <ResponsiveMenu
      label="ما يعرضه أداء الأطباء"
      placement="bottom left"
      onAction={(key) => isMeasure(key) && insightsOptions.doctorPerformanceMode.set(key)}
      trigger={(trigger) => (
        <Button variant="outline" size="xs" {...trigger}>
          <ButtonText>{MEASURES[mode]}</ButtonText>
          <ButtonIcon as={ChevronDown} />
        </Button>
      )}
    >
      {({ Item, Label }) =>
        Object.entries(MEASURES).map(([key, label]) => (
          <Item key={key} textValue={label} isChecked={key === mode}>
            <Label>{label}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
