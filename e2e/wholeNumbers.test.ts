/*
 * Looks for numbers and words that are cut off on the screens of the application, at several
 * widths and font sizes. Before the owner signs in, the clinic is given a patient with long
 * amounts and a task with a phone number. The tests then move one shared page from screen to
 * screen, change its settings and measure once it has come to rest. Width, font size and density
 * stay as they were left, so each test sets what it depends on. The helper that finds cut numbers
 * is itself tried on a page with known cases.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';
import { findClipped } from './support/findClipped.ts';
import { findCutNumbers } from './support/findCutNumbers.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

/**
 * The amounts are stored in this currency and the insights are switched to it, so both must use
 * the same code for the long amounts to show there.
 */
const POUNDS = 'SYP_adjusted2026';

let clinic: Clinic;
let rana: Page;
/** A patient whose prices and teeth don't fit beside each other with the largest font. */
let costlyPatientId: string;

/**
 * Writes straight to the server and sets the patient's id, which the list of screens reads later.
 * That list must therefore be built inside a test and not while the file loads.
 */
const addCostlyPatient = () => {
  const { id: doctorId, organization_id } = clinic.memberOf('doctor');
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  costlyPatientId = clinic.add('patient_profiles', { organization_id, first_name: 'لؤلؤة', ...times });
  const patient = { patient_profile_id: costlyPatientId };
  const services = clinic.server.services.rows.find('treatment_types', {});
  // Adds a treatment with its teeth and one payment of a third of its price, so the amounts owed
  // and paid differ.
  const treat = (service: number, amount: number, teeth: number, ends_at: string | null) => {
    const money = { amount, currency: POUNDS };
    const treatment = { treatment_type_id: services[service]?.id, assigned_organization_member_id: doctorId };
    const treatment_id = clinic.add('treatments', {
      ...patient,
      ...treatment,
      ...money,
      starts_at: now,
      ends_at,
      ...times,
    });
    // Counts up from 11: seven teeth give Tooth11 to Tooth17, and 0 gives none.
    for (let tooth = 11; tooth < 11 + teeth; tooth++)
      clinic.add('treatment_tooth_associations', {
        treatment_id,
        tooth_id: `Tooth${tooth}`,
        organization_id,
        ...times,
      });
    // The amount comes after the spread and so replaces the full price: 1,234,567.5 becomes
    // 411,522.5. Other thirds don't come out even, which puts decimals on the screens too.
    const paid = { kind: 'paid_by_patient_to_organization', paid_at: now, ...money, amount: amount / 3 };
    clinic.add('transactions', { organization_id, ...patient, treatment_id, ...paid, ...times });
  };
  treat(0, 30, 0, null);
  treat(1, 1_250_000, 7, null);
  treat(4, 1_234_567.5, 3, now);
  treat(5, 28_150, 1, now);
};

/** Adds a task whose phone number doesn't fit on the line of a phone. */
const addLongTask = () => {
  const now = new Date().toISOString();
  const { id, organization_id } = clinic.memberOf('owner');
  clinic.add('todos', {
    organization_id,
    description: 'الاتصال بمخبر النور لتأكيد اللون 011-223344',
    assigned_organization_member_id: id,
    created_by_organization_member_id: id,
    order_key: 'Zz',
    created_at: now,
    updated_at: now,
  });
};

beforeAll(async () => {
  clinic = await openClinic();
  // Both are added before the owner signs in, so they arrive with the first sync.
  addCostlyPatient();
  addLongTask();
  rana = await clinic.signIn('owner', PHONE);
});
afterAll(() => clinic.close());

/** The main screens, each with what it holds once it is drawn. */
const listScreens = (): [path: string, content: string][] => {
  const { rows } = clinic.server.services;
  const doctor = clinic.memberOf('doctor').id;
  const treatments = rows.find('treatments', { assigned_organization_member_id: doctor });
  const works = treatments.flatMap(({ id }) => rows.find('lab_work_items', { treatment_id: id }));
  // Not every piece of lab work needs to have a lab. One that does leads to a treatment and a
  // patient whose pages have something to show in each section, and to the lab's own pages.
  const work = works.find(({ lab_id }) => lab_id);
  const treatment = treatments.find(({ id }) => id === work?.treatment_id);
  const patientPage = `/patients/${treatment?.patient_profile_id}`;
  const treatmentPage = `${patientPage}/treatments/${treatment?.id}`;
  const today = dateText(new Date());
  // Each selector names something that is there only with data. Measuring before it is visible
  // would find nothing cut on an empty page.
  return [
    ['/patients', '[data-testid^=patient-row-]'],
    [`${patientPage}/treatments`, '[data-testid^=treatment-row-]'],
    [`/patients/${costlyPatientId}/treatments`, '[data-testid^=treatment-row-]'],
    [`${patientPage}/appointments`, '[data-testid^=appointment-block-]'],
    [`${patientPage}/transactions`, '[data-testid^=payment-], [data-testid^=transaction-]'],
    ['/treatments', '[data-testid^=treatment-row-]'],
    ['/tasks', '[data-testid^=task-row-]'],
    [`${treatmentPage}/notes`, 'textarea'],
    [`${treatmentPage}/appointments`, '[data-testid^=appointment-block-]'],
    [`${treatmentPage}/lab-work`, '[data-testid=lab-work-status]'],
    [`${treatmentPage}/transactions`, '[data-testid^=payment-], [data-testid^=transaction-]'],
    [`/appointments?day=${today}`, '[data-block]'],
    [`/appointments?week=${today}`, '[data-block]'],
    ['/transactions', '[data-testid^=lab-account-]'],
    ['/transactions/all', '[data-testid^=payment-], [data-testid^=transaction-]'],
    [`/transactions/members/${doctor}/treatments`, '[data-testid=account-balance]'],
    [`/transactions/members/${doctor}/transactions`, '[data-testid=account-balance]'],
    [`/transactions/labs/${work?.lab_id}/work-items`, '[data-testid=account-balance]'],
    [`/transactions/labs/${work?.lab_id}/transactions`, '[data-testid=account-balance]'],
    ['/insights', '[data-testid=insights-headline]'],
    ['/settings/team/members', '[data-testid^=member-]'],
    ['/settings/services', '[data-testid^=edit-service-]'],
    ['/settings/wallets', '[data-testid^=wallet-]'],
    ['/settings/chairs', '[data-testid^=chair-]'],
    ['/settings/labs', '[data-testid^=lab-]:not([data-testid=lab-search])'],
    [`/settings/labs/${work?.lab_id}`, '[data-testid^=lab-service-]'],
    ['/dashboard', '[data-testid=dashboard-money] [role=img]'],
  ];
};

/** Goes to an address as links within the application do, without loading it anew. */
const follow = (path: string) =>
  rana.evaluate((address) => {
    // Pushing an address doesn't fire popstate by itself, so the event is sent by hand for the
    // application to notice.
    history.pushState(null, '', address);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);

/** Changes a setting as another tab would. */
const choose = (setting: string, choice: string) =>
  rana.evaluate(
    ([key, value]) => {
      // The browser tells only other tabs about a change of storage, so this one has to be told by
      // hand. The value is JSON, which puts quotes around a plain word: xl is stored as "xl".
      localStorage.setItem(key, value);
      dispatchEvent(new StorageEvent('storage', { key }));
    },
    [`user.${clinic.memberOf('owner').user_id}/${setting}`, JSON.stringify(choice)] as const,
  );
const chooseFontSize = (size: string) => choose('uiFontSize', size);

/** Lists measure their rows, and fill in what is counted, after they are drawn. */
const settles = () =>
  rana.evaluate(
    () =>
      new Promise<void>((resolve) => {
        // Every change starts the wait again: with changes after 100 and 350 ms, it ends at 650
        // ms. On a page that keeps changing it doesn't end.
        const QUIET_MS = 300;
        const end = () => {
          observer.disconnect();
          resolve();
        };
        // Starts before anything has changed, so that a quiet page ends the wait too. The observer
        // is declared below, which works because a timeout can't run before this code has
        // finished.
        let timer = setTimeout(end, QUIET_MS);
        const observer = new MutationObserver(() => {
          clearTimeout(timer);
          timer = setTimeout(end, QUIET_MS);
        });
        // Watches elements and text, but not attributes: a mere change of style doesn't prolong
        // the wait.
        observer.observe(document.body, { subtree: true, childList: true, characterData: true });
      }),
  );

it('finds numbers and words that are cut off, but none that are whole, left out or can be scrolled to', async () => {
  const page = await clinic.openDevice(PHONE);
  // The given style comes last and so overrides the defaults: with overflow:auto the line can be
  // scrolled instead of being cut.
  const line = (style: string, text: string) =>
    `<p style="overflow:hidden;text-overflow:ellipsis;white-space:nowrap;${style}">${text}</p>`;
  // Cases to be found stand among cases to be passed over. A line that fits, one that scrolls and
  // a number replaced as a whole by the ellipsis are fine. In the two boxes of one line's height,
  // a margin of half a line leaves half of the word showing, which counts as cut, while a whole
  // line pushes it out of sight, which counts as left out.
  await page.setContent(`<body dir="rtl">
    ${line('', 'السن ١١')}
    ${line('width:5ch', 'كلمة طويلة ١٢')}
    ${line('width:5ch;overflow:auto', '١٣٬٠٠٠٬٠٠٠')}
    ${line('width:3ch', '<b style="display:inline-block">١٤</b><b style="display:inline-block">١٥</b>')}
    ${line('width:1.5ch', '٢١')}
    ${line('width:6ch;direction:ltr', 'at 22000000')}
    ${line('text-overflow:clip;text-indent:-3.5ch', '٢٣:<b>٠٠</b>')}
    ${line('width:1.5ch;white-space:normal;overflow-wrap:anywhere', 'ل.س.')}
    ${line('width:6ch;white-space:normal;overflow-wrap:anywhere;line-height:0.9', '٤١١٬٥٢٢٫٥٠')}
    <div style="overflow:hidden;height:1lh"><p style="margin:0.5lh 0">اسم</p></div>
    <div style="overflow:hidden;height:1lh"><p style="margin:1lh 0">غائب</p></div>
    <input style="width:5ch" value="٢٥٬٠٠٠٬٠٠٠">
  </body>`);
  const found = await findCutNumbers(page);
  // Compares only the first word of each report, which is enough to tell the cases apart. They are
  // expected in the order of the page.
  expect(found.map((text) => text.split(' ')[0])).toEqual([
    '٢١',
    '22000000',
    '٢٣:٠٠',
    'ل.س',
    '٤١١٬٥٢٢٫٥٠',
    'half',
    '٢٥٬٠٠٠٬٠٠٠',
  ]);
});

/** A phone with the largest font, the narrowest one, and a small computer. Wide and narrow pages are drawn anew. */
const LOOKS: readonly [width: number, fontSize: string][] = [
  [PHONE.viewport.width, 'xl'],
  [360, 'md'],
  [1280, 'md'],
];

it('shows every number, hour and tooth whole on phones and computers, also with the largest font', async () => {
  // Rows that are still missing could not be found cut, so the data has to be complete first.
  await waitForFirstSync(rana);
  await choose('insights.options.selectedCurrency', POUNDS);
  // Collects the findings of all screens instead of stopping at the first, under keys such as
  // "/tasks 360 md", so a failure names each place at once.
  const cut: Record<string, string[]> = {};
  for (const [path, content] of listScreens()) {
    await follow(path);
    await rana.locator(content).filter({ visible: true }).first().waitFor();
    // A screen is opened once and then drawn in each look, which also shows whether it adapts to a
    // new width without a reload.
    for (const [width, fontSize] of LOOKS) {
      await rana.setViewportSize({ ...PHONE.viewport, width });
      await chooseFontSize(fontSize);
      // Rows are measured again after a change of width or font, and numbers found before that
      // could be cut only for a moment.
      await settles();
      const found = await findCutNumbers(rana);
      if (found.length > 0) cut[`${path} ${width} ${fontSize}`] = found;
    }
  }
  // The next tests use the same page and expect the width of the phone.
  await rana.setViewportSize(PHONE.viewport);
  expect(cut).toEqual({});
  expect(clinic.faults).toEqual([]);
});

it('keeps each treatment on two lines with the largest font', async () => {
  await chooseFontSize('xl');
  await follow(`/patients/${costlyPatientId}/treatments`);
  // The menu button of a row has a test id with the same beginning and would otherwise be counted
  // as a row.
  const rows = rana.getByTestId(/^treatment-row-(?!menu)/).filter({ visible: true });
  // One row for each treatment of the costly patient. Comparing the heights of fewer could miss
  // the tallest.
  await expect.poll(() => rows.count()).toBe(4);
  const heights = await rows.evaluateAll((all) => all.map((row) => (row as HTMLElement).offsetHeight));
  // The shortest has nothing that could need a third line.
  expect(Math.max(...heights)).toBe(Math.min(...heights));
});

it('says in the form of an appointment whether ten is in the morning, with the largest font on a narrow phone', async () => {
  await rana.setViewportSize({ ...PHONE.viewport, width: 360 });
  await chooseFontSize('xl');
  await follow(`/patients/${costlyPatientId}/appointments`);
  await rana.getByRole('button', { name: 'موعد جديد' }).filter({ visible: true }).first().click();
  await rana.getByTestId('appointment-time').fill('10:00');
  // Leaving the field ends the typing, so that what is measured is the time as the form shows it
  // afterwards.
  await rana.getByTestId('appointment-time').blur();
  await settles();
  const texts = await findClipped(rana);
  // Keeps only texts that consist of the single letter for morning or afternoon. Other clipped
  // texts are no concern of this test.
  expect(texts.filter((text) => /^\s*[صم]\s*$/.test(text))).toEqual([]);
  await rana.setViewportSize(PHONE.viewport);
});

it('has room for the hours of appointments where the letters are largest and the spaces smallest', async () => {
  // Booked on the server while the page is open, so the wait for the block below also covers its
  // way to the device.
  clinic.book(costlyPatientId, '2026-03-05T10:50:00Z', '2026-03-05T11:50:00Z');
  await chooseFontSize('xl');
  // The largest font and the smallest spacing are set together, as they leave the hours the least
  // room.
  await choose('uiDensity', 'compact');
  await follow(`/patients/${costlyPatientId}/appointments`);
  await rana.getByTestId(/^appointment-block-/).waitFor();
  await settles();
  expect(await findCutNumbers(rana)).toEqual([]);
});
