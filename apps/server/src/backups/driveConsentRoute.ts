/*
 * Sets up the consent page on which a member picks the account for a clinic's copies. Clinic and
 * user travel as one string, the subject, which driveRequest joins and readDriveRequest splits for
 * both callbacks.
 */
import { makeConsentRoute } from '../googleConsent/makeConsentRoute.ts';
import { driveAccounts } from '../googleDrive/driveFiles.ts';
import { DRIVE_PATH } from '../googleDrive/driveRoute.ts';
import type { Services } from '../services.ts';
import { connectDrive, LOSES_CONSENT, mayKeepCopies } from './driveLinks.ts';

export const DRIVE_CONSENT_PATH = `${DRIVE_PATH}/consent`;

/** Who connects which clinic, as the subject of a challenge. */
export const driveRequest = (organizationId: string, userId: string): string => `${organizationId}/${userId}`;
/**
 * The order must stay that of driveRequest: "c1/u1" gives clinic c1 and user u1.
 */
const readDriveRequest = (subject: string) => {
  const [organizationId = '', userId = ''] = subject.split('/');
  return { organizationId, userId };
};

/** Connecting the Google Drive that gets a clinic's copies. */
export const makeDriveConsentRoute = (services: Services) =>
  makeConsentRoute(services, {
    purpose: 'drive_link',
    title: 'السماح بالحفظ في Google Drive',
    question: 'يُختار الحساب التجريبي الذي تُحفظ فيه نسخ بيانات العيادة:',
    accounts: driveAccounts.map((identity) => ({
      identity,
      note: identity.subject === LOSES_CONSENT ? 'يفقد الإذن بعد أول نسخة، ويحتاج إلى ربط ثانٍ' : undefined,
    })),
    // The right is looked up at each call, not stored in the subject, so a request begun by a
    // member who has since lost it counts as closed.
    isOpen: (subject) => {
      const { organizationId, userId } = readDriveRequest(subject);
      return mayKeepCopies(services, userId, organizationId);
    },
    agree: (subject, identity) => connectDrive(services, readDriveRequest(subject), identity),
  });
