/*
 * Checks which contacts are read from a text, and how they are merged into a form's present ones.
 */
import { expect, it } from 'vitest';
import { applyPastedIdentity, extractPastedIdentity } from './pastedIdentity';

// A run of 18 digits is refused, and the search goes on to the next candidate. Arabic digits give
// nothing here, because PasteIdentity converts them before it calls this code.
it.each([
  ['د. سارة\nSara.N@Clinic2026.Example\n0944 123-456', { email: 'sara.n@clinic2026.example', phone: '+963944123456' }],
  ['sara@host0944123456.test', { email: 'sara@host0944123456.test' }],
  ['<sara@clinic.test>0944123456', { email: 'sara@clinic.test', phone: '+963944123456' }],
  ['sara@clinic.test0944123456', { email: 'sara@clinic.test', phone: '+963944123456' }],
  ['123456789012345678, 0944123456', { phone: '+963944123456' }],
  ['12345', {}],
  ['٠٩٤٤١٢٣٤٥٦', {}],
  ['  ', {}],
])('reads %j', (text, found) => expect(extractPastedIdentity(text)).toEqual(found));

it('fills in what was found, and clears nothing', () => {
  // The address is filled in while hasEmail is off: the flag must stay off when the text has no
  // address.
  const current = { email: 'old@clinic.test', phone: '', hasEmail: false, hasPhone: false };
  expect(applyPastedIdentity('0944123456', current)).toEqual({
    ...current,
    phone: '+963944123456',
    hasPhone: true,
    applied: true,
  });
  expect(applyPastedIdentity('مرحبًا', current)).toEqual({ ...current, applied: false });
});
