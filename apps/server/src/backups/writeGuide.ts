/*
 * Builds the HTML page that explains the CSV files in a copy's zip. `writeCopy` calls it after the
 * last table, because it needs the finished row counts. Tables with rows are split into those that
 * `MAIN` explains and the rest, and both groups pass through the same `row` function into two HTML
 * tables.
 */
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import type { TableName } from '@quorvelane/domain/tables';
import { html } from 'hono/html';

export const GUIDE_NAME = 'دليل الملفات.html';

/** The files that people look for. The others say by their names what they are. */
const MAIN: { readonly [Table in TableName]?: string } = {
  patient_profiles: 'كل مريض في سطر: اسمه ورقم ملفه وتاريخ ميلاده وعنوانه والملاحظات عنه.',
  patient_phone_numbers: 'الأرقام، وبجانب كل منها اسم صاحبه.',
  treatments: 'كل معالجة: لأي مريض، ومع أي طبيب، وسعرها ومواعيد بدئها وانتهائها.',
  patient_appointments: 'كل موعد: لأي مريض، ومع أي طبيب، وحالته.',
  transactions: 'كل مبلغ دخل أو خرج: ممن أو لمن، ولأي معالجة، وفي أي محفظة.',
  user_organization_associations: 'الأطباء والعاملون في العيادة وأدوارهم.',
  treatment_type_organization_customizations: 'خدمات العيادة بأسمائها وأسعارها.',
  lab_work_items: 'ما أُرسل إلى المخابر وكلفته.',
  patient_documents: 'أسماء الصور والوثائق ولمن هي، دون الملفات نفسها.',
};

/** The page that somebody opens first who finds the copy years later, perhaps without the application. */
export const writeGuide = (counts: ReadonlyMap<TableName, number>): string => {
  // Arabic formatting with Latin digits. `format` may be taken off its object, because the getter
  // returns a bound function.
  const { format } = new Intl.NumberFormat('ar-u-nu-latn');
  // The page tells its reader that files it doesn't mention are empty, so this filter and that
  // sentence belong together. With counts of 120 patients, 0 lab items and 3 rows in a table
  // unknown to `MAIN`, the first is explained, the second left out and the third listed below.
  const filled = [...counts].filter(([, count]) => count > 0).map(([table]) => table);
  // The order of the keys in `MAIN` is the order on the page. The others keep the order in which
  // `writeCopy` counted them.
  const main = (Object.keys(MAIN) as TableName[]).filter((table) => filled.includes(table));
  const others = filled.filter((table) => !MAIN[table]);
  const row = (table: TableName) => {
    // Must stay the same as the entry name in `writeCopy`, or the links lead nowhere.
    const name = `${getTableNameLabel(table)}.csv`;
    // Undefined for the other tables, which `html` renders as nothing: their HTML table has two
    // columns instead of three.
    const explanation = MAIN[table] && html`<td>${MAIN[table]}</td>`;
    return html`<tr><td><a href="${encodeURIComponent(name)}">${name}</a></td><td>${format(counts.get(table) ?? 0)}</td>${explanation}</tr>`;
  };
  const page = html`<!doctype html>
<html lang="ar" dir="rtl"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>دليل الملفات</title>
<style>
  body { max-width: 50rem; margin: 2rem auto; padding: 0 1rem; font: 1rem/1.7 system-ui, sans-serif; color: #1c2b2d }
  table { border-collapse: collapse } th, td { padding: .3rem .6rem; text-align: right; vertical-align: top; border-bottom: 1px solid #cfd8d9 }
  a { color: #2b6c75 } code { direction: ltr; unicode-bidi: isolate; font-family: inherit }
</style></head><body>
<h1>دليل الملفات</h1>
<p>هذه نسخة من سجلات العيادة. كل ملف جدول يُفتح في Excel أو LibreOffice بعد فك ضغط النسخة. الملفات التي لا تُذكر هنا فارغة.</p>
<p>الصور والوثائق نفسها ليست في هذه النسخة. يمكن تحميلها من صفحة كل مريض في التطبيق.</p>
<p>لكل سطر معرّف في العمود <code>id</code>. تذكره الملفات الأخرى في أعمدة مثل <code>patient_profile_id</code>، ويليها الاسم في أعمدة مثل <code>patient_profile_name</code>.</p>
<table><thead><tr><th>الملف</th><th>السجلات</th><th>ما فيه</th></tr></thead><tbody>${main.map(row)}</tbody></table>
<h2>تفاصيل تكمّل هذه الملفات</h2>
<table><thead><tr><th>الملف</th><th>السجلات</th></tr></thead><tbody>${others.map(row)}</tbody></table>
</body></html>`;
  // No value in the template is a promise, so `html` has its result at once. With one among them,
  // this would give "[object Promise]".
  return String(page);
};
