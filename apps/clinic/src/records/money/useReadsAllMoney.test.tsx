import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { useReadsAllMoney } from './useReadsAllMoney';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const Answer = () => (useReadsAllMoney() ? 'shown' : 'hidden');
it.each([
  [undefined, 'shown'],
  ['non_own_transactions.read', 'hidden'],
  ['non_own_org_expenses.read', 'hidden'],
  ['own_transactions.read', 'hidden'],
])('holds only for members who may read all money: without %s, sums are %s', async (refused, answer) => {
  if (refused) clinic.refused.add(refused);
  await clinic.show(<Answer />);
  expect(screen.getByText(answer)).toBeDefined();
});
