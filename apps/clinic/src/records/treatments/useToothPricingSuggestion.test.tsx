/*
 * Tests the whole offer, from an entered price to the stored answer, with prices and rates in a
 * test database and the real question list. `offer` renders the hook, waits until a question
 * appears or the call ends, then presses a button or dismisses the question. Answers are kept per
 * user id, so a new id means a user who was never asked, and calls with the same id build on each
 * other.
 */
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { questions$ } from '#/device/alert/questions';
import { TrackEventProvider } from '#/library/tracking/useTracking';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestDatabase } from '#test/openTestDatabase';
import { type EnteredPrice, useToothPricingSuggestion } from './useToothPricingSuggestion';

/**
 * `vi.mock` factories run before the module's own constants exist, so this object has to be
 * hoisted with them. They read its properties on each call, which lets a test swap the system or
 * refuse a permission.
 */
const mocks = vi.hoisted(() => ({ system: {} as object, refused: '' }));
vi.mock('#/library/data/liveQueries', () => ({ useSystem: () => mocks.system }));
vi.mock('#/library/permissions/useCan', () => ({
  useCan: ({ on }: { on: string }) => ({ ok: on !== mocks.refused }),
}));

const track = vi.fn();
let userId: string;
let opened: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  // A new user for each test keeps the answers stored by earlier tests from suppressing the
  // question.
  userId = crypto.randomUUID();
  mocks.refused = '';
  track.mockReset();
  opened = await openTestDatabase();
  mocks.system = { db: opened.db };
  const price = { treatment_type_id: 'crown', currency: 'USD' };
  // Both rows price the same service, but just the one of 'clinic' fits the default entry: 3 teeth
  // × 100 = 300.
  await opened.db
    .insertInto('treatment_type_organization_customizations')
    .values([
      { ...price, id: 'elsewhere', organization_id: 'other clinic', amount: 5 },
      { ...price, id: 'price', organization_id: 'clinic', amount: 100 },
    ] as never)
    .execute();
  await opened.db
    .insertInto('lab_services')
    .values({ id: 'zircon', default_amount: 40, default_currency: 'USD' } as never)
    .execute();
  const timestamp = '2026-01-01T00:00:00.000Z';
  // 1 EUR equals 1.25 USD, so 240 EUR is 300 USD, the same total as 3 × 100 USD.
  const rate = { one_of_currency: 'EUR', equals_x_of_currency: 'USD', buy_rate: 1.25, sell_rate: 1.25, timestamp };
  await opened.db
    .insertInto('currency_rates')
    .values({ id: 'rate', ...rate } as never)
    .execute();
});
afterEach(async () => {
  questions$.set([]);
  await opened.powersync.close();
});

const Around = ({ children }: { children: ReactNode }) => (
  <UserProvider value={{ userId } as UserContextValue}>
    <OrganizationProvider value={{ organizationId: 'clinic' } as OrganizationContextValue}>
      <TrackEventProvider value={track}>{children}</TrackEventProvider>
    </OrganizationProvider>
  </UserProvider>
);

type Answer = 'نعم' | 'لا' | undefined;
/** Offers per-tooth pricing and answers the question; `asked` is undefined if there was none. */
const offer = async (entered: Partial<EnteredPrice>, answer?: Answer, what: 'service' | 'lab' = 'service') => {
  // Rendered anew on each call, so the hook picks up the current `userId` and `mocks`.
  const { offerForTreatment, offerForLabWork } = renderHook(useToothPricingSuggestion, { wrapper: Around }).result
    .current;
  const price = { amount: 300, currency: 'USD', toothCount: 3, ...entered };
  let result: unknown;
  const done = (what === 'service' ? offerForTreatment('crown', price) : offerForLabWork('zircon', price)).then(
    (given) => {
      result = given;
    },
  );
  // The promise stays pending while a question is open, so waiting for it alone would hang.
  // `result` is undefined only until the call ends, because a refusal gives null or false.
  await vi.waitFor(() => expect(result !== undefined || questions$.peek().length > 0).toBe(true));
  const question = questions$.peek()[0];
  await act(async () => {
    // Without an answer the question is dismissed, which the hook treats as a refusal.
    if (answer) question?.buttons.find(({ text }) => text === answer)?.onPress?.();
    else question?.onDismiss?.();
    // Emptied before the next offer, which would otherwise find this question and take it for its
    // own.
    questions$.set([]);
    await done;
  });
  return { asked: question && `${question.title} ${question.message}`, result };
};

// For 3 × 100, an entry of 310 is still near enough and 316 is not. The amount '310' is text
// because form values may be. One tooth is no match even at the exact price, since the total says
// nothing about the number of teeth.
it.each<[string, Partial<EnteredPrice>, string | undefined]>([
  ['the exact total', {}, 'مساويًا لسعر الخدمة'],
  ['nearly the total', { amount: '310' }, 'قريبًا من سعر الخدمة'],
  ['the total in another currency', { amount: 240, currency: 'EUR' }, 'مساويًا لسعر الخدمة'],
  ['something else', { amount: 316 }, undefined],
  ['a currency without a rate', { currency: 'TRY' }, undefined],
  ['no amount', { amount: '' }, undefined],
  ['one tooth', { amount: 100, toothCount: 1 }, undefined],
])('offers per-tooth pricing only if the price matches: %s', async (_, entered, words) => {
  const { asked, result } = await offer(entered, 'نعم');
  if (words) expect(asked).toContain(`تسعير الخدمة بعدد الأسنان؟ يبدو أنك أدخلت مبلغًا ${words}`);
  else expect(asked).toBeUndefined();
  // The id is that of the price row, not the service id 'crown'.
  expect(result).toEqual(words ? { customizationId: 'price' } : null);
});

it('asks each user only once per service, whatever the answer', async () => {
  // Dismissing counts as an answer, so the same user is not asked again on the next line.
  expect(await offer({})).toMatchObject({ asked: expect.any(String), result: null });
  expect(await offer({}, 'نعم')).toEqual({ asked: undefined, result: null });
  // Lab services have keys of their own, so the earlier answer does not matter: 3 teeth × 40 =
  // 120.
  expect(await offer({ amount: 120 }, 'نعم', 'lab')).toEqual({
    asked: expect.stringContaining('الخدمة المخبرية'),
    result: true,
  });
  userId = crypto.randomUUID();
  expect(await offer({}, 'لا')).toMatchObject({ asked: expect.any(String), result: null });
  // Four offers give three events, since the second one asked nothing.
  expect(track.mock.calls).toEqual([
    [
      'service:tooth_pricing_suggestion_answered',
      { serviceId: 'price', accepted: false, toothCount: 3, sameCurrency: true },
    ],
    [
      'lab_service:tooth_pricing_suggestion_answered',
      { labServiceId: 'zircon', accepted: true, toothCount: 3, sameCurrency: true },
    ],
    [
      'service:tooth_pricing_suggestion_answered',
      { serviceId: 'price', accepted: false, toothCount: 3, sameCurrency: true },
    ],
  ]);
});

it('does not ask without the permission to edit prices', async () => {
  // The mocked `useCan` refuses by resource, so the offer ends before any price is read.
  mocks.refused = 'treatment_types';
  expect(await offer({}, 'نعم')).toEqual({ asked: undefined, result: null });
});

it('does not throw when the price cannot be read', async () => {
  // Without a `db` the query throws inside the hook, which logs the error and returns null.
  mocks.system = {};
  expect(await offer({}, 'نعم')).toEqual({ asked: undefined, result: null });
});
