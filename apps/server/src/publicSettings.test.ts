import { expect, it } from 'vitest';
import { readPublicSettings } from './publicSettings.ts';

const mail = { SMTP_URL: 'smtps://clinic%40mail.example:secret@smtp.example', MAIL_FROM: 'clinic@mail.example' };

it('reads what a clinic needs, and leaves a demonstration alone', () => {
  expect(readPublicSettings({ ...mail, PUBLIC_URL: '' })).toBeUndefined();
  expect(readPublicSettings({ ...mail, PUBLIC_URL: 'https://Clinic.example/', SIGN_UP: '' })).toMatchObject({
    origin: 'https://clinic.example',
    smtpUrl: mail.SMTP_URL,
    signUp: 'invited',
  });
});

it.each([
  ['the mailbox of the sender', { MAIL_FROM: 'عيادة الريحان <clinic@mail.example>' }, 'clinic@mail.example'],
  ['an address of its own', { EXPO_PUBLIC_SUPPORT_EMAIL: 'help@clinic.example' }, 'help@clinic.example'],
])('names for questions %s', (_, chosen, supportEmail) => {
  expect(readPublicSettings({ PUBLIC_URL: 'https://clinic.example', ...mail, ...chosen })).toMatchObject({
    supportEmail,
  });
});

it.each([
  ['an address that browsers give no database', { PUBLIC_URL: 'http://clinic.example' }, /must begin with https:/],
  ['a bare name', { PUBLIC_URL: 'clinic.example' }, /PUBLIC_URL must be an address/],
  ['a page', { PUBLIC_URL: 'https://clinic.example/app' }, /end after the name/],
  ['no mail server', { SMTP_URL: '' }, /also needs SMTP_URL/],
  [
    'a mail server without its protocol',
    { SMTP_URL: 'clinic:secret@smtp.example' },
    /^SMTP_URL must be an address(?!.*secret)/,
  ],
  [
    'a password that cuts the address off',
    { SMTP_URL: 'smtps://clinic%40mail.example:sec#ret@smtp.example' },
    /write .* # as %23(?!.*ret@)/,
  ],
  [
    'a password that cannot be read',
    { SMTP_URL: 'smtps://clinic%40mail.example:100%safe@smtp.example' },
    /write % as %25(?!.*safe)/,
  ],
  ['a sender without an address', { MAIL_FROM: 'clinic' }, /MAIL_FROM/],
  ['rates from nowhere', { RATES_URL: '/etc/rates.json' }, /RATES_URL must be an address/],
  ['another way to sign up', { SIGN_UP: 'closed' }, /"invited" or "open"/],
])('refuses %s, and says why', (_, wrong, why) => {
  expect(() => readPublicSettings({ PUBLIC_URL: 'https://clinic.example', ...mail, ...wrong })).toThrow(why);
});
