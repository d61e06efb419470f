/*
 * Pins down the link and the exact Arabic message for sharing an invitation, by code, by contact
 * and with neither. The cases vary the device and the known addresses, and compare whole lines,
 * since the order of the steps and the gender of each verb matter to the reader.
 */
import { expect, it } from 'vitest';
import { resolveInviteShareTarget } from './resolveInviteShareTarget';

const BASE = 'https://app.test';
const URLS = { downloadUrl: 'https://site.test/#download', appUrl: 'https://web.test' };
const START = '«لدي دعوة للانضمام إلى عيادة»';
const INVITATION = 'أدعوك للانضمام إلى فريقي الطبي في تطبيق كورفيلان.';
/**
 * The invisible marks around the digits isolate them as left-to-right text, so that they keep
 * their order within an Arabic sentence.
 */
const CODE = '\u206612345678\u2069';

/**
 * Has every field that the function reads, all null; the tests spread it and set just what they
 * are about.
 */
const nobody = {
  code: null,
  invited_email: null,
  invited_phone: null,
  invited_name: null,
  invited_title: null,
  invited_gender: null,
};
/**
 * The spaces around the name are deliberate: the greeting must come out without them.
 */
const hala = { ...nobody, invited_name: ' هالة ', invited_title: 'dr', invited_gender: 'female' } as const;

it('sends a woman to the application on her phone, and to her code', () => {
  const target = resolveInviteShareTarget({ ...hala, code: '12345678' }, BASE, { device: 'mobile', ...URLS });
  expect(target).toEqual({
    kind: 'code',
    url: URLS.downloadUrl,
    formattedCode: CODE,
    contactLabel: null,
    message: [
      'مرحبًا دكتورة هالة،',
      INVITATION,
      `حمّلي التطبيق من هنا: ${URLS.downloadUrl}`,
      `ثم أنشئي حسابًا، واختاري ${START} وأدخلي رمز الدعوة: ${CODE}`,
    ].join('\n'),
  });
});

it('greets nobody without a name, and names the link where no device was chosen', () => {
  // A name of spaces counts as no name, so the message starts directly with the invitation. With
  // no gender given, the verbs are masculine.
  const target = resolveInviteShareTarget({ ...nobody, invited_name: '  ', code: '12345678' }, BASE);
  expect(target.url).toBe(`${BASE}/invite`);
  expect(target.message.split('\n')).toEqual([
    INVITATION,
    `افتح الرابط وأنشئ حسابًا: ${BASE}/invite`,
    `ثم اختر ${START} وأدخل رمز الدعوة: ${CODE}`,
  ]);
});

it('names the address that was invited, the number only where there is none', () => {
  const both = { ...hala, invited_email: 'hala@clinic.test', invited_phone: '963944111222' };
  const onComputer = resolveInviteShareTarget(both, BASE, { device: 'computer', ...URLS });
  expect(onComputer).toMatchObject({ kind: 'contact', url: URLS.appUrl, contactLabel: '\u2066hala@clinic.test\u2069' });
  // Skips the greeting and the invitation, which an earlier test covers, and compares the two
  // steps.
  expect(onComputer.message.split('\n').slice(2)).toEqual([
    `افتحي التطبيق من هنا: ${URLS.appUrl}`,
    `ثم أنشئي حسابًا باستخدام \u2066hala@clinic.test\u2069، واختاري ${START} وستجدين الدعوة بانتظارك.`,
  ]);

  // The stored number has no plus sign; the message must add it. Without a name there is no
  // greeting, so the whole message has three lines.
  const byPhone = resolveInviteShareTarget({ ...nobody, invited_email: '', invited_phone: '963944111222' }, BASE);
  expect(byPhone.message.split('\n')).toEqual([
    INVITATION,
    `افتح الرابط: ${BASE}/invite`,
    `ثم أنشئ حسابًا باستخدام \u2066+963944111222\u2069، واختر ${START} وستجد الدعوة بانتظارك.`,
  ]);
});

// A device alone isn't enough: with no address for it, phone and computer both get the invitation
// link and not an undefined one.
it('falls back to the link of the invitation where no other address is known', () => {
  const invite = { ...nobody, code: '12345678' };
  for (const device of ['mobile', 'computer'] as const) {
    expect(resolveInviteShareTarget(invite, BASE, { device }).url).toBe(`${BASE}/invite`);
  }
});

// A name and a device don't make an invitation shareable. The result is empty in every field but
// the kind.
it('has nothing to send without a code or an address', () => {
  const nothing = { kind: 'legacy', url: '', message: '', formattedCode: null, contactLabel: null };
  expect(resolveInviteShareTarget(hala, BASE, { device: 'mobile', ...URLS })).toEqual(nothing);
});
