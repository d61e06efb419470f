import { expect, it } from 'vitest';
import { rememberBuilders } from './rememberBuilders';

it('gives what was read ahead for a whole patient to a screen that names no treatment', () => {
  const build = rememberBuilders((patientId: string, treatmentId?: string) => ({ patientId, treatmentId }));
  const ahead = build('rana');
  expect(build('rana', undefined)).toBe(ahead);
  expect(build('rana', 'filling')).not.toBe(ahead);
});
