import { MINUTE_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { PublicSettings } from '../publicSettings.ts';
import { makeMailer } from './mailer.ts';

/**
 * Tries the mail account, and reports what is wrong with it, and when that is over. The server goes on: after a power
 * cut, network and mail server may be back only later, and whoever is signed in needs no mail.
 */
export const reportClosedMail = async (settings: PublicSettings, isReported = false): Promise<void> => {
  const { smtpUrl, mailFrom } = settings;
  try {
    await makeMailer(smtpUrl, mailFrom).verify();
    if (isReported) console.log('SMTP_URL: mail can be sent again.');
  } catch (error) {
    const { code, message } = error as NodeJS.ErrnoException;
    if (!isReported) {
      reportFailure(
        'SMTP_URL',
        `NO MAIL CAN BE SENT NOW, and nobody can sign in by a code. ${new URL(smtpUrl).host}: ${message}`,
      );
    }
    // A wrong password that comes again and again would have the account locked.
    if (code !== 'EAUTH') setTimeout(() => void reportClosedMail(settings, true), MINUTE_MS).unref();
  }
};
