/*
 * Checks the label for no clinic, a named one, a nameless one and several.
 */
import { expect, it } from 'vitest';
import { nextClinicButtonLabel } from './nextClinicButtonLabel';

it.each([
  [[], null],
  [['النور'], 'متابعة الإعداد في «النور»'],
  [[''], 'متابعة الإعداد في عيادة أخرى'],
  [['النور', '', 'الشام'], 'متابعة الإعداد في عيادة أخرى (#3)'],
])('labels the button for %j', (names, label) => {
  const clinics = names.map((name) => ({ name }));
  expect(nextClinicButtonLabel(clinics, (count) => `#${count}`)).toBe(label);
});
