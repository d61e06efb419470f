import { reportFailure } from '../http/reportFailure.ts';
import type { PublicSettings } from '../publicSettings.ts';
import { makeMailer } from './mailer.ts';

/**
 * Tries the mail account, and reports what is wrong with it. The server goes on: after a power cut, the mail server may
 * be back only later, and whoever is signed in needs no mail.
 */
export const reportClosedMail = async ({ smtpUrl, mailFrom }: PublicSettings): Promise<void> => {
  try {
    await makeMailer(smtpUrl, mailFrom).verify();
  } catch (error) {
    reportFailure(
      'SMTP_URL',
      `NO MAIL CAN BE SENT NOW, and nobody can sign in by a code. ${new URL(smtpUrl).host}: ${(error as Error).message}`,
    );
  }
};
