/*
 * Renders the whole body over a test clinic with real rows and checks the text and colours that
 * come out. The set-up before each test gives one treatment with a payment and a payout, and two
 * expenses; the tests add rows of their own before calling `show`. Panels are found by their
 * titles, as regions.
 */
import { screen, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { ShownPeriod } from '../figures/ShownPeriod';
import { insightsOptions } from '../insightsOptions';
import { ALL_TIME } from '../period/periodRanges';
import { InsightsBody } from './InsightsBody';

// Makes colours predictable: index 0 gives `rgb(0, 0, 1)`, so a stroke tells which index a part
// was given.
vi.mock('#/components/charts/useChartColors', () => ({
  useChartColors: () => (index: number) => `rgb(0, 0, ${index + 1})`,
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;

const paid = { organization_id: 'clinic', currency: 'USD', paid_at: '2026-05-02T10:00:00.000Z' };
const expense = { ...paid, kind: 'paid_by_organization_as_expense' };
const crown = { treatment_id: 'crown', patient_profile_id: 'layan' };

beforeEach(async () => {
  // The rows have fixed dates in May 2026. Over all time they count whatever the day on which the
  // tests run.
  insightsOptions.rangeValue.set(ALL_TIME);
  insightsOptions.selectedCurrency.set('USD');
  clinic = await openTestClinic();
  await createListIndexes(clinic.powersync);
  await addMember(clinic.db, { id: 'سامر' });
  await clinic.insert('patient_profiles', { id: 'layan', organization_id: 'clinic', first_name: 'ليان' });
  await clinic.insert('treatment_types', { id: 'type', name: 'تاج' });
  await clinic.insert('treatments', {
    id: 'crown',
    patient_profile_id: 'layan',
    treatment_type_id: 'type',
    assigned_organization_member_id: 'سامر',
    starts_at: paid.paid_at,
  });
  await clinic.insert('expense_categories', {
    id: 'rent',
    organization_id: 'clinic',
    name: 'إيجار',
    hex_color: '#0000ff',
  });
  // The crown brings in 300, of which 120 goes to its doctor, so the clinic keeps 180. Of the
  // expenses, 50 has a category with its own colour, and 10 has no category.
  await clinic.insert(
    'transactions',
    { ...paid, ...crown, id: '1', kind: 'paid_by_patient_to_organization', amount: 300 },
    {
      ...paid,
      ...crown,
      id: '2',
      kind: 'paid_by_organization_to_organization_member',
      payee_organization_association_id: 'سامر',
      amount: 120,
    },
    { ...expense, id: '3', expense_category_id: 'rent', amount: 50 },
    { ...expense, id: '4', amount: 10 },
  );
});
afterEach(() => clinic.close());

const panel = (title: string) => within(screen.getByRole('region', { name: title }));
const textOf = (title: string) => screen.getByRole('region', { name: title }).textContent;

/**
 * `InsightsBody` asks `useShownPeriod` for the period, hence the provider around it.
 */
const show = () =>
  clinic.show(
    <ShownPeriod>
      <InsightsBody />
    </ShownPeriod>,
  );

it('switches what a panel shows at once, without reading the figures again', async () => {
  // An owner whose treatment brings in 70 but who is paid nothing: she belongs in the ring of
  // profits and not in that of payouts.
  await addMember(clinic.db, { id: 'هالة', roles: ['owner', 'doctor'] });
  const bridge = { id: 'bridge', patient_profile_id: 'layan', assigned_organization_member_id: 'هالة' };
  await clinic.insert('treatments', { ...bridge, starts_at: paid.paid_at });
  const payment = { ...paid, id: '5', treatment_id: 'bridge', patient_profile_id: 'layan', amount: 70 };
  await clinic.insert('transactions', { ...payment, kind: 'paid_by_patient_to_organization' });
  const user = await show();
  // The crown's service has no category, and the bridge has no service, so the profit by category
  // has an unclassified part. These expectations don't wait after a click, so a panel that had to
  // load again would fail them.
  expect(textOf('الأرباح')).toContain('غير مصنف');
  await user.click(panel('الأرباح').getByText('الخدمة'));
  expect(textOf('الأرباح')).toContain('تاج');
  expect(textOf('النفقات')).toContain('غير مصنفة');

  expect(textOf('أداء الأطباء')).toContain('180');
  expect(textOf('أداء الأطباء')).toContain('هالة');
  expect(textOf('أداء الأطباء')).toContain('%');
  await user.click(panel('أداء الأطباء').getByText('ربح معالجاتهم'));
  // Looked up on the whole screen, since the open menu needn't lie within the panel.
  await user.click(screen.getByText('المدفوع لهم'));
  expect(textOf('أداء الأطباء')).toContain('120');
  expect(textOf('أداء الأطباء')).not.toContain('هالة');
  expect(textOf('أداء الأطباء')).not.toContain('%');
});

it("gives the chart's first colour to the first group of expenses without its own", async () => {
  await show();
  const colors = [...screen.getByRole('region', { name: 'النفقات' }).querySelectorAll('circle')].map((part) =>
    part.getAttribute('stroke'),
  );
  // The rent comes first with its own blue. The uncategorised expense is the second part, yet gets
  // index 0; counted by position, it would be `rgb(0, 0, 2)`.
  expect(colors).toEqual(['#0000ff', 'rgb(0, 0, 1)']);
});

it('includes what is merged into "others" in the total of a ring', async () => {
  // Service n gets n treatments, 78 in all, and the crown makes 79. Nine services stay, with 12
  // down to 4 treatments; the rest have 3, 2, 1 and the crown's 1, together 7. The expenses are 12
  // × 100 + 50 + 10 = 1,260: nine categories stay with 900, and 360 is merged.
  for (let index = 1; index <= 12; index++) {
    await clinic.insert('treatment_types', { id: `type-${index}`, name: `خدمة ${index}` });
    const begun = { patient_profile_id: 'layan', treatment_type_id: `type-${index}`, starts_at: paid.paid_at };
    await clinic.insert(
      'treatments',
      ...Array.from({ length: index }, (_, place) => ({ ...begun, id: `${index}.${place}` })),
    );
    const category = { id: `category-${index}`, organization_id: 'clinic', name: `باب ${index}` };
    await clinic.insert('expense_categories', category);
    await clinic.insert('transactions', {
      ...expense,
      id: `e-${index}`,
      expense_category_id: category.id,
      amount: 100,
    });
  }
  await show();
  expect(textOf('الأكثر إجراءً')).toMatch(/^الأكثر إجراءً79معالجة/);
  expect(textOf('الأكثر إجراءً')).toMatch(/خدمات أخرى.*7 معالجات/);
  expect(textOf('النفقات')).toContain('1,260');
  expect(textOf('النفقات')).toMatch(/فئات أخرى.*360/);
});
