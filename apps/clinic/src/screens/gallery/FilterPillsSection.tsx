/*
 * Shows date and label filter pills that open on press and, in a second group, on hover. All date
 * pills share one range and all label pills share one selection and one search text, so a change
 * made in one appears in the others. The choices filter no list on this screen.
 */
import { useState } from 'react';
import type { PlainDateRange } from '#/components/dates/dateRange';
import { filterItems } from '#/components/pickers/comboboxItem';
import { DateRangeQuickFilterPill } from '#/components/pills/DateRangeQuickFilterPill';
import { LabelQuickFilterPopover } from '#/components/pills/LabelQuickFilterPopover';
import { PatientLabelsIcon } from '#/records/patients/labels/labelIcons';
import { Temporal } from '#/utils/plainDates';
import { Sample } from './Sample';

/**
 * The text doubles as id and key, so two labels may not have the same text. The last one has a
 * null colour, to show a label without any.
 */
const labels = [
  ['خوف من العلاج', '#8a6d00'],
  ['VIP', '#7c3aed'],
  ['تقويم', '#2f7680'],
  ['يُتّصل به قبل كل موعد بيوم كامل على الأقل، ويُسأل عن أدويته', '#dc2626'],
  ['بلا لون', null],
].map(([textValue, hex_color]) => ({
  id: String(textValue),
  key: String(textValue),
  textValue: String(textValue),
  hex_color: hex_color ?? null,
}));

/**
 * Read once when the module loads, so it does not move on if the app stays open past midnight.
 */
const today = Temporal.Now.plainDateISO();

/** Pills that open a popover with their choices. */
export function FilterPillsSection() {
  const [range, setRange] = useState<PlainDateRange | null>({ start: today, end: today });
  const [selectedIds, setSelectedIds] = useState<string[]>([]);
  const [inputValue, onInputChange] = useState('');
  // The labels are filtered again on each render from the current search text. as const keeps
  // loadingState the literal 'idle' instead of a plain string.
  const labelPill = {
    options: { items: filterItems(labels, inputValue), inputValue, onInputChange, loadingState: 'idle' } as const,
    selectedIds,
    onChange: setSelectedIds,
    title: 'تصفية حسب الوسوم',
    label: 'الوسوم',
    icon: PatientLabelsIcon,
    emptyTitle: 'لا توجد وسوم بعد',
    emptySubtitle: 'تُضاف من بطاقة المريض',
  };
  const datePill = { value: range, onChange: setRange };
  // In the pill without labels, items comes after the spread options so that the empty list
  // replaces the filtered one; the other way round the labels would return.
  return (
    <>
      <Sample title="تفتح بالضغط">
        <DateRangeQuickFilterPill {...datePill} testID="date-pill" />
        <DateRangeQuickFilterPill {...datePill} label="تاريخ البدء" isDisabled />
        <LabelQuickFilterPopover {...labelPill} testIDPrefix="label-pill" />
        <LabelQuickFilterPopover {...labelPill} options={{ ...labelPill.options, items: [] }} label="بلا وسوم" />
      </Sample>
      <Sample title="تفتح بالمرور">
        <DateRangeQuickFilterPill {...datePill} openOnHover testID="date-pill-hover" />
        <LabelQuickFilterPopover {...labelPill} openOnHover testIDPrefix="label-pill-hover" />
      </Sample>
    </>
  );
}
