/*
 * Drives a real browser through the gallery of interface parts, on a phone and on a desktop, and
 * at the end through a treatment's page of a signed-in owner. One clinic is opened for the whole
 * file and closed after it. The gallery tests get their page from one helper, which reuses the
 * page while the device stays the same, so tests may not count on what an earlier one left.
 * Gestures, key presses and taps go in through the page, and results are read back from roles,
 * attributes, positions and the address, polled where the page needs time.
 */
import type { Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { findMissedByFingers } from './support/findMissedByFingers.ts';
import { findSeriousFaults } from './support/findSeriousFaults.ts';
import { fingerOn, fingertipOn } from './support/fingerOn.ts';
import { middleOf } from './support/middleOf.ts';
import { restingTopOf } from './support/restingTopOf.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/**
 * These two change together: the page that is open, and the device it was opened for. While both
 * are undefined, the first call of openGallery opens a page.
 */
let page: Page | undefined;
let shownOn: typeof PHONE | typeof DESKTOP | undefined;

/**
 * The gallery in its first state. Tests on the same device stand together and share a page: loading it again takes a
 * third of the time of a new browser, and browsers that are left open go on drawing.
 */
const openGallery = async (device: typeof PHONE | typeof DESKTOP, colorScheme: 'light' | 'dark' = 'light') => {
  // Storage must be emptied before the page is loaded below, or the fresh load would start from
  // what the last test stored.
  if (device === shownOn) await page?.evaluate(() => localStorage.clear());
  else {
    // Closing the context ends the old page too, so a page kept from an earlier call for another
    // device is dead after this. On the first call there is none, and nothing is closed.
    await page?.context().close();
    page = await clinic.openDevice(device);
    shownOn = device;
  }
  const gallery = page as Page;
  // Set on each call, not just for a new page: a test may have widened the shared one, as the test
  // of the row's parts does with 800 by 900.
  await gallery.setViewportSize(device.viewport);
  await gallery.emulateMedia({ colorScheme });
  await gallery.goto('/gallery');
  await gallery.getByRole('heading', { name: 'معرض الواجهة' }).waitFor();
  await gallery.getByTestId('tooth-Tooth36').waitFor();
  return gallery;
};

it.each([
  ['desktop', 'dark', DESKTOP],
  ['phone', 'light', PHONE],
] as const)('has no serious accessibility faults on a %s, %s', async (_, colorScheme, device) => {
  const page = await openGallery(device, colorScheme);
  expect(await findSeriousFaults(page)).toEqual([]);
  // The second look is needed because the dialog isn't open during the first, so faults inside it
  // would go unseen.
  await page.getByRole('button', { name: 'نافذة', exact: true }).click();
  await page.getByRole('dialog').waitFor();
  expect(await findSeriousFaults(page)).toEqual([]);
});

it('lets fingers hit every control, and never has an iPhone zoom into a field', async () => {
  const page = await openGallery(PHONE);
  expect(await findMissedByFingers(page)).toEqual([]);
  // This browser skips the rules for iPhones. They are added here without their condition.
  const rules = await page.evaluate(() => {
    const rulesOf = (list: CSSRuleList): string[] =>
      [...list].flatMap((rule) => {
        const inner = (rule as CSSGroupingRule).cssRules;
        if (rule instanceof CSSSupportsRule && rule.conditionText.includes('-webkit-touch-callout'))
          return [...inner].map(({ cssText }) => cssText);
        return inner ? rulesOf(inner) : [];
      });
    return [...document.styleSheets].flatMap((sheet) => rulesOf(sheet.cssRules)).join('');
  });
  await page.addStyleTag({ content: rules });
  // Both sizes are tried, because a field's letters may follow the chosen size and fall under the
  // limit at just one of them.
  for (const size of ['أصغر', 'أكبر']) {
    await page.getByRole('radio', { name: size, exact: true }).click();
    const fields = page.locator('input, textarea');
    const sizes = await fields.evaluateAll((all) =>
      all.map((field) => Number.parseFloat(getComputedStyle(field).fontSize)),
    );
    // Without fields, Math.min would give Infinity and the next check would pass for nothing.
    expect(sizes.length).toBeGreaterThan(10);
    // Safari on an iPhone zooms into a focused field whose letters are smaller than 16 pixels.
    expect(Math.min(...sizes)).toBeGreaterThanOrEqual(16);
  }
});

it('scrolls under a finger that passes over a slider or a clock, and sets them by a tap or a drag along them', async () => {
  const page = await openGallery(PHONE);
  const swipe = await fingerOn(page);

  const slider = page.getByTestId('opacity');
  // In the middle of the screen the slider has room to move when the page scrolls under the finger
  // later.
  await slider.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const { x, y } = await middleOf(slider);
  // Almost along the slider: ten to the left for one down. A finger is seldom exact, and this must
  // still count as a drag.
  await swipe({ x, y }, -10, 1);
  // On a busy machine the slider is still on its way to the finger.
  let value: string | null = '40';
  // Done when two readings in a row agree and differ from the 40 at the start. With 40, 31, 25, 25
  // the first three give false, since each is either 40 or unlike the one before, and the fourth
  // gives true. The settled value stays in the variable for the comparison after the next swipe.
  await expect
    .poll(async () => {
      const former = value;
      value = await slider.getAttribute('aria-valuenow');
      return value !== '40' && value === former;
    })
    .toBe(true);
  await swipe({ x, y }, 0, -20);
  // Scrolling is awaited first, so that the value is read when the gesture has had its effect.
  // Read at once, it could be unchanged merely because nothing had happened yet.
  await expect.poll(async () => (await middleOf(slider)).y).toBeLessThan(y - 50);
  expect(await slider.getAttribute('aria-valuenow')).toBe(value);

  const dateTime = page.getByTestId('date-time');
  await page.getByTestId('date-time-open').click();
  const dial = page.getByLabel('الساعة', { exact: true });
  // While the dial is still moving into place, its middle would be measured at a spot that it
  // leaves, and the swipe would miss.
  await (await dial.elementHandle())?.waitForElementState('stable');
  const below = await middleOf(dial);
  await swipe(below, 0, -20);
  await expect.poll(async () => (await middleOf(dial)).y).toBeLessThan(below.y - 50);
  expect(await dateTime.inputValue()).toBe('');
  // Counted from the dial's upper left corner: on its right side, where three o'clock stands. The
  // field shows the time in Arabic digits.
  await dial.tap({ position: { x: 250, y: 140 } });
  await expect.poll(() => dateTime.inputValue()).toContain('٣:٠٠');
  await page.getByRole('button', { name: 'تمّ' }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});

it('chooses the tooth that is nearest to the finger, or the one whose number it hits', async () => {
  const page = await openGallery(PHONE);
  await page.getByRole('button', { name: 'اختيار الأسنان' }).click();
  const layer = page.getByTestId('teeth-select');
  const chart = layer.getByRole('group', { name: 'الأسنان' });
  await (await chart.elementHandle())?.waitForElementState('stable');
  // A chart without a box gives zeros: the taps then land in the corner of the page, and the
  // expected teeth aren't found.
  const { x, y, width } = (await chart.boundingBox()) ?? { x: 0, y: 0, width: 0 };
  const tap = await fingertipOn(page);
  // Pixels for one unit of the chart, which is 289 units wide. On a chart 578 pixels wide a unit
  // is 2, so tapAt(145, 12) lands 290 to the right and 24 down. One scale serves both directions,
  // so the chart must keep its proportions.
  const unit = width / 289;
  const tapAt = (right: number, down: number) => tap({ x: x + right * unit, y: y + down * unit });
  // Labels come in the order of the document, not in that of the taps.
  const chosen = () =>
    layer.getByRole('checkbox', { checked: true }).evaluateAll((teeth) => teeth.map((tooth) => tooth.ariaLabel));
  // Starts from an empty choice, so that the result holds just what the taps chose.
  await layer.getByRole('button', { name: 'مسح الكل' }).click();
  // Between the front teeth, the number of 46 beside tooth 84, and the middle of the mouth.
  await tapAt(145, 12);
  await tapAt(67, 253);
  await tapAt(144, 179);
  // Three taps, two teeth: the one in the middle of the mouth is too far from any tooth to choose
  // one. The first lies at 145, half a unit right of the chart's middle at 144.5, and so belongs
  // to 21 rather than to its neighbour.
  await expect.poll(chosen).toEqual(['السن 21', 'السن 46']);
  await layer.getByRole('button', { name: 'حفظ' }).click();
  await layer.waitFor({ state: 'detached' });
  // Looks at the chart on the page itself, to prove that saving carried the choice out of the
  // layer.
  expect(await page.getByTestId('section-teeth').getByTestId('tooth-Tooth46').getAttribute('aria-checked')).toBe(
    'true',
  );
});

it('turns pages of unequal length by a finger, dots and keys, without moving what lies around them', async () => {
  const page = await openGallery(PHONE);
  const carousel = page.getByTestId('carousel');
  await carousel.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  // Taken after scrolling, and compared whole each time a page is shown: were the carousel to grow
  // or shrink with the length of a page, its height would differ here.
  const place = await carousel.boundingBox();
  const pages = ['يقرأ المريض', 'تُقلَّب الصفحات', 'أصبح البحث'].map((text) => carousel.getByText(text));
  // The index counts from 0, the label from 1: index 1 expects "٢" in the label.
  const expectShown = async (index: number) => {
    await expect
      .poll(() => carousel.locator('[aria-current]').getAttribute('aria-label'))
      .toBe(`الصفحة ${'١٢٣'[index]} من ٣`);
    // A page is shown when its middle meets that of the carousel. Rounding hides fractions of a
    // pixel. While the pages still slide, usually none matches, indexOf gives -1, and the poll
    // goes on.
    const shown = () => Promise.all(pages.map(async (text) => Math.round((await middleOf(text)).x)));
    const middle = Math.round((await middleOf(carousel)).x);
    await expect.poll(async () => (await shown()).indexOf(middle)).toBe(index);
    expect(await carousel.boundingBox()).toEqual(place);
  };
  await expectShown(0);
  // The text runs from right to left, so a finger moving to the right brings the next page, while
  // the right arrow key further down goes back.
  await (await fingerOn(page))(await middleOf(pages[0] as Locator), 20, 0);
  await expectShown(1);
  await carousel.getByRole('button', { name: 'الصفحة ٣ من ٣' }).tap();
  await expectShown(2);
  await carousel.locator(':scope > [tabindex]').press('ArrowRight');
  await expectShown(1);
});

it('leaves out parts of a line that find no room, instead of cutting them', async () => {
  const page = await openGallery(PHONE);
  const row = page.getByTestId('row-third');
  const all = ['تاج زيركون', '٢٢ كانون الأول', 'صندوق الدولار', 'دفعها والده قبل السفر إلى دمشق'];
  // Gives the parts that stand on the same line as the name, with a mark on those that are cut, so
  // that a cut part fails the comparison and names itself.
  const shownParts = async () => {
    const name = await row.getByText('محمّد نور الدين قبّاني').boundingBox();
    // The limit is one and a half heights of the name below its top. With the name at 100 and 20
    // high it is 130: a part at 103 counts as shown, one at 131 has wrapped.
    const parts = await Promise.all(
      all.map(async (text) => {
        const part = row.getByText(text, { exact: true });
        const isCut = await part.evaluate((element) => element.scrollWidth > element.clientWidth);
        const top = (await part.boundingBox())?.y ?? 0;
        // What doesn't fit wraps to the next line, which is hidden.
        return top < (name?.y ?? 0) + 1.5 * (name?.height ?? 0) ? [isCut ? `${text} (cut)` : text] : [];
      }),
    );
    return parts.flat();
  };
  const first = await shownParts();
  // Two or three may fit on the phone. What matters is that they are whole and the first ones, so
  // that parts drop out from the end.
  expect([2, 3]).toContain(first.length);
  expect(first).toEqual(all.slice(0, first.length));
  await page.setViewportSize({ width: 800, height: 900 });
  await expect.poll(shownParts).toEqual(all);
});

it("turns a record's tabs by a swipe, but not from a row of pills, and keeps them in sight while it scrolls", async () => {
  const page = await openGallery(PHONE);
  const record = page.getByTestId('tabbed-page');
  await record.evaluate((element) => element.scrollIntoView({ block: 'start' }));
  const swipe = await fingerOn(page);
  const shownTab = () => record.getByRole('tab', { selected: true }).innerText();
  // A part without a box gives NaN, which is less than nothing, so the comparisons below fail
  // instead of passing by chance.
  const topOf = async (part: Locator) => Math.round((await part.boundingBox())?.y ?? Number.NaN);
  const tabs = record.getByRole('tablist');
  // Among the details, and in the bar once these are gone.
  const call = record.getByRole('button', { name: 'اتصال' }).first();
  // Both places are measured before the first swipe, as the marks for the scrolled state and for
  // the return of the details.
  const [top, detailsTop] = [await topOf(tabs), await topOf(call)];

  // Into the middle of the details, which don't stay cut in half.
  const row = await middleOf(record.getByText('معالجة ٥', { exact: true }));
  await swipe(row, 0, -7);
  await expect.poll(() => topOf(tabs)).toBeLessThan(top - 70);
  const barTop = Math.round(await restingTopOf(tabs));
  // A longer swipe moves the list on, yet the tabs must stay exactly where they came to rest.
  await swipe(row, 0, -20);
  await record.getByText('معالجة ١٢', { exact: true }).waitFor();
  expect(await topOf(tabs)).toBe(barTop);
  await expect.poll(() => topOf(call)).toBeLessThan(detailsTop);

  const pills = record.getByTestId('tab-pills');
  // The middle is measured anew for each swipe. Three of them also try the pills once they have
  // already moved.
  for (let times = 1; times <= 3; times++) await swipe(await middleOf(pills), 15, 0);
  // In a row that runs from right to left, scrollLeft is negative, hence the absolute value.
  expect(await pills.evaluate((element) => Math.abs(element.scrollLeft))).toBeGreaterThan(50);
  expect(await shownTab()).toBe('المعالجات');

  // Over more than half of the page: what is shorter turns it only on a quick machine, as a throw.
  await swipe({ ...row, x: 60 }, 27, 0);
  await expect.poll(shownTab).toBe('ملاحظات');
  // Two notes leave nothing to scroll: the details come back.
  await expect.poll(() => topOf(tabs)).toBe(top);
  await swipe({ ...row, x: 330 }, -27, 0);
  await expect.poll(shownTab).toBe('المعالجات');
  // The first tab must come back with its details still scrolled away, although the short tab had
  // brought them into view.
  await expect.poll(() => topOf(tabs)).toBe(barTop);
});

it('chooses from a long menu and answers a question, by finger and by keyboard', async () => {
  for (const device of [PHONE, DESKTOP]) {
    const page = await openGallery(device);
    await page.getByTestId('service-select').click();
    await page.getByRole('combobox', { name: 'بحث' }).fill('لبّية 4998');
    await page.getByText('معالجة لبّية 4998').click();
    await page.getByTestId('service-select').getByText('معالجة لبّية 4998').waitFor();

    await page.getByTestId('section-layers').getByRole('button', { name: 'حذف', exact: true }).click();
    // Enter must not delete.
    await page.getByTestId('question-dialog').waitFor();
    // The key goes to whatever has the focus in the question, so this shows that the deleting
    // button isn't what Enter presses.
    await page.keyboard.press('Enter');
    await page.getByText('آخر جواب: —').waitFor();
    await page.getByTestId('section-layers').getByRole('button', { name: 'حذف', exact: true }).click();
    await page.getByTestId('question-dialog').getByRole('button', { name: 'حذف' }).click();
    await page.getByText('آخر جواب: حُذفت').waitFor();
  }
});

it('closes one layer with one Escape, and gives the focus back', async () => {
  const page = await openGallery(DESKTOP);
  const opener = page.getByRole('button', { name: 'نافذة', exact: true });
  await opener.focus();
  await page.keyboard.press('Enter');
  const inner = page.getByRole('dialog').getByRole('button', { name: 'قائمة' });
  await inner.click();
  await page.getByRole('menu').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('menu').waitFor({ state: 'detached' });
  // Had the first Escape closed the dialog as well, this button would be gone and the poll would
  // fail.
  await expect.poll(() => inner.evaluate((element) => element === document.activeElement)).toBe(true);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await expect.poll(() => opener.evaluate((element) => element === document.activeElement)).toBe(true);
  expect(clinic.faults).toEqual([]);
});

it('reaches the end of a long menu, and keeps a layer open when the message above it is answered', async () => {
  const page = await openGallery(DESKTOP);
  // The largest letters make the menu as long as it gets, and so the last entry the hardest to
  // reach.
  await page.getByTestId('font-size-xl').focus();
  await page.keyboard.press('Space');
  await page.getByRole('button', { name: 'قائمة طويلة' }).click();
  await page.getByRole('menu').waitFor();
  await page.keyboard.press('End');
  await page.keyboard.press('Enter');
  await page.getByText(/آخر جواب: خدمة 60/).waitFor();

  await page.getByRole('button', { name: 'نافذة', exact: true }).click();
  const layer = page.getByRole('dialog');
  await layer.getByRole('button', { name: 'تنبيه' }).click();
  await page.getByRole('button', { name: 'حسنًا' }).click();
  // Being in the document is enough here: the answer is written on the page while the layer still
  // stands open.
  await page.getByText('آخر جواب: من النافذة').waitFor({ state: 'attached' });
  expect(await layer.isVisible()).toBe(true);
  expect(clinic.faults).toEqual([]);
});

it('presses a row or its menu, never both, and keeps what stands in a closed section', async () => {
  const page = await openGallery(DESKTOP);
  await page.getByRole('button', { name: 'خيارات الصفّ' }).first().click();
  await page.getByRole('menuitem', { name: 'اتصال' }).click();
  // Had the press on the menu also reached the row, the page would name the row as pressed last.
  await page.getByText('آخر ما ضُغط: menu').waitFor();
  await page.getByTestId('row-first').click();
  await page.getByText('آخر ما ضُغط: row').waitFor();

  const amount = page.getByTestId('section-rows').getByLabel('المبلغ');
  await amount.fill('150');
  await page.getByTestId('section-details').click();
  await amount.waitFor({ state: 'hidden' });
  await page.getByTestId('section-payables').click();
  // Reading a value needs the field in the document, not in sight, so this holds even where its
  // section stays closed.
  expect(await amount.inputValue()).toBe('150');
});

it("leads to a tab's address by a swipe, and back by the keyboard", async () => {
  const [treatment] = clinic.server.services.rows.find('treatments', {});
  const address = `/patients/${treatment?.patient_profile_id}/treatments/${treatment?.id}`;
  const page = await clinic.signIn('owner', PHONE);
  await page.goto(address);
  const tab = page.getByTestId('treatment-tab-appointments');
  await tab.waitFor();
  const swipe = await fingerOn(page);
  // While the clinic is still on its way to the device, the page may be drawn anew under the finger.
  const swipeToLabWork = async () => {
    // Beside the floating button, which such a finger may be taken to touch.
    if (!page.url().endsWith('/lab-work')) await swipe({ x: 60, y: 700 }, 27, 0);
    return page.url();
  };
  // Swipes again about once a second until the address has changed. The check of the address
  // before each swipe keeps a late one from turning to yet another tab.
  await expect.poll(swipeToLabWork, { interval: 1000 }).toContain(`${address}/lab-work`);
  await page.getByTestId('treatment-tab-lab-work').focus();
  await page.keyboard.press('ArrowRight');
  await page.waitForURL(`**${address}/appointments`);
  expect(await tab.evaluate((element) => element === document.activeElement)).toBe(true);
  expect(clinic.faults).toEqual([]);
});
