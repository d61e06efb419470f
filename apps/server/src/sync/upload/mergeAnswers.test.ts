import { expect, it } from 'vitest';
import { mergeAnswers } from './mergeAnswers.ts';

it('leaves a choice to whoever changed it, when another device only saves it without its label', () => {
  const choose = (code: string, display?: string) =>
    JSON.stringify({ item: [{ linkId: 'smokes', answer: [{ valueCoding: { code, display } }] }] });
  expect(mergeAnswers(choose('no'), choose('no', 'لا'), choose('yes'))).toBe(choose('yes'));
  expect(mergeAnswers(choose('no'), choose('yes', 'نعم'), choose('yes', 'نعم'))).toBe(choose('no'));
});
