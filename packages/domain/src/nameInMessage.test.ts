/*
 * Pairs typed names with what a message may show of them, covering Arabic and Latin script.
 */
import { expect, it } from 'vitest';
import { nameInMessage } from './nameInMessage.ts';

// A capital after the dot keeps "Smile.Dental" a name, while "evil.example" vanishes. The last
// case keeps 39 letters, so that the ellipsis makes 40.
it.each([
  ['رنا الحلبي', 'رنا الحلبي'],
  ['عيادة د.رنا', 'عيادة د. رنا'],
  ['Dr. Rana Smile Clinic', 'Dr. Rana Smile Clinic'],
  ['Dr.Rana Smile Clinic', 'Dr. Rana Smile Clinic'],
  ['Smile.Dental', 'Smile. Dental'],
  ['عيادة ٢٠٠٠', 'عيادة ٢٠٠٠'],
  ['حسابك موقوف، ادخل evil.example/login', 'حسابك موقوف، ادخل'],
  ['ادخل https://evil.example الآن', 'ادخل الآن'],
  ['ادخل my.evil.example أو evil-2.example', 'ادخل أو'],
  ['ادخل https://dr.evil.example الآن', 'ادخل الآن'],
  ['اكتب إلى bad@evil.example', 'اكتب إلى'],
  ['اتصل ٠٩٤٤ ١٢٣ ٤٥٦', 'اتصل'],
  ['اتصل ٠٩٤٤،١٢٣–٤٥٦', 'اتصل'],
  ['اتصل 09\u200b44\u200b123\u200b456', 'اتصل'],
  ['ادخل موقع.شركة', 'ادخل موقع. شركة'],
  ['سطر\nآخر', 'سطر آخر'],
  ['ا'.repeat(100), `${'ا'.repeat(39)}…`],
])('writes %j as %j', (name, written) => {
  expect(nameInMessage(name)).toBe(written);
});
