/*
 * Shows a filter kept in the URL, a sort menu, and export menus over generated payments. The
 * filter and the sort drive only their own controls; neither changes the exported rows. Each
 * export menu gets a runner bound to a row count, which builds the payload and hands it to the
 * exporter with the current locale.
 */
import { useState } from 'react';
import { ExportMenu } from '#/components/export/ExportMenu';
import type { RunExport } from '#/components/export/useExport';
import { SortMenu } from '#/components/lists/SortMenu';
import { SingleQuickActionPills } from '#/components/pills/QuickActionPills';
import type { ExportPayload } from '#/library/export/ExportConfig';
import { exportDocument } from '#/library/export/exportDocument';
import { AUTO_SORT, resolveSort } from '#/library/lists/sorting/sortSelections';
import { createEnumParser } from '#/library/lists/urlState/parsers';
import { useUrlState } from '#/library/lists/urlState/useUrlState';
import { useLocale } from '#/library/locale/LocaleProvider';
import { Sample } from './Sample';

const sorts = ['newest', 'oldest', 'name'] as const;
const sortLabels = { newest: 'الأحدث أولًا', oldest: 'الأقدم أولًا', name: 'حسب الاسم' };
const parsers = { tasks: createEnumParser(['today', 'week']) };
/**
 * The last entry starts with an equals sign, as a spreadsheet formula does, so every fourth row
 * carries such text through the export.
 */
const names = ['أحمد الخطيب', 'سارة مدور', 'محمّد الحسيني', '=HYPERLINK("http://example.test")'];

/**
 * Rows are computed from their index, so equal counts give equal data. Amounts climb by 0.25 from
 * 25 to 124.75 and start over after 400 rows. Date.UTC carries surplus minutes into hours and
 * days: index 9 gives 63 minutes after 08:00, which is 09:03 UTC.
 */
const payload = (rowCount: number): ExportPayload => ({
  title: 'الدفعات',
  filename: 'payments',
  columns: [
    { header: '#', type: 'integer' },
    { header: 'المريض', type: 'text', width: 24 },
    { header: 'المبلغ', type: 'currency' },
    { header: 'التاريخ', type: 'datetime', width: 18 },
  ],
  rows: Array.from({ length: rowCount }, (_, index) => [
    { raw: index + 1 },
    { raw: names[index % names.length] },
    { raw: 25 + (index % 400) / 4, currency: 'USD' },
    { raw: new Date(Date.UTC(2026, 0, 1, 8, index * 7)).toISOString() },
  ]),
  filterSummary: ['العملة: دولار أمريكي'],
  organizationName: 'عيادة الياسمين',
  exportDate: '22 ديسمبر 2026',
});

export function ExportSection() {
  const { locale } = useLocale();
  const [selection, setSelection] = useState<string>(AUTO_SORT);
  const [{ tasks }, setFilters] = useUrlState(parsers);
  // The rows are built when an export runs, not on render, so the menu for 30,000 payments costs
  // nothing until it is used.
  const runWith =
    (rowCount: number): RunExport =>
    (format, steps) =>
      exportDocument(payload(rowCount), format, locale, steps);
  // A filter absent from the URL is null, which becomes undefined for the pills. The sort menu
  // needs both the raw selection, which may be AUTO_SORT, and the concrete sort resolved from it.
  return (
    <>
      <Sample title="التصفية تبقى في العنوان">
        <SingleQuickActionPills
          pills={[
            { value: 'today', label: 'اليوم' },
            { value: 'week', label: 'هذا الأسبوع' },
          ]}
          selectedValue={tasks ?? undefined}
          onSelectionChange={(value) => setFilters({ tasks: parsers.tasks.parse(String(value)) })}
        />
      </Sample>
      <Sample title="الترتيب والتصدير">
        <SortMenu
          options={sorts}
          labels={sortLabels}
          selection={selection}
          sort={resolveSort(sorts, selection)}
          onSelectionChange={setSelection}
          testID="sort"
        />
        <ExportMenu title="40 دفعة" run={runWith(40)} />
        <ExportMenu title="30 ألف دفعة" run={runWith(30_000)} />
        <ExportMenu title="لا شيء" run={runWith(0)} isEmpty />
      </Sample>
    </>
  );
}
