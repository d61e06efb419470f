/*
 * Checks by identity that `rememberBuilders` returns the same builder with or without a trailing
 * undefined, and another one for other parameters.
 */
import { expect, it } from 'vitest';
import { rememberBuilders } from './rememberBuilders';

it('treats a trailing undefined parameter like a missing one', () => {
  const build = rememberBuilders((patientId: string, treatmentId?: string) => ({ patientId, treatmentId }));
  const ahead = build('rana');
  expect(build('rana', undefined)).toBe(ahead);
  expect(build('rana', 'filling')).not.toBe(ahead);
});
