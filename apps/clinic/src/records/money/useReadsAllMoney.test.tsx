/*
 * Renders the answer of `useReadsAllMoney` as text in a test clinic, once with all rights and once
 * for each of three refused ones.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { useReadsAllMoney } from './useReadsAllMoney';

/**
 * Opened anew for each test, so that a refusal added in one does not reach the next.
 */
let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

const Answer = () => (useReadsAllMoney() ? 'shown' : 'hidden');
it.each([
  ['a member with all rights', undefined, 'shown'],
  ['one who may not read others’ transactions', 'non_own_transactions.read', 'hidden'],
  ['one who may not read others’ expenses', 'non_own_org_expenses.read', 'hidden'],
  ['one who may not read their own transactions', 'own_transactions.read', 'hidden'],
])('holds only for members who may read all money: %s', async (_who, refused, answer) => {
  if (refused) clinic.refused.add(refused);
  await clinic.show(<Answer />);
  expect(screen.getByText(answer)).toBeDefined();
});
