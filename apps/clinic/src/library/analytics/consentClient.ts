import { env$ } from '../environment/environment';
import { requestJson } from './requestJson';

export const CONSENT_CATEGORIES = ['measurement'] as const;
/** The path of the consent service below `apiUrl`. */
export const CONSENT_BACKEND_PATH = '/c15t';

const ID_LETTERS = '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz';

const addressOf = (path: string) => `${env$.peek().apiUrl}${CONSENT_BACKEND_PATH}${path}`;

/** A random id of this device for the consent records; it says nothing of who uses it. */
export const createSubjectId = () => {
  const bytes = globalThis.crypto.getRandomValues(new Uint8Array(20));
  return `sub_${Array.from(bytes, (byte) => ID_LETTERS[byte % ID_LETTERS.length]).join('')}`;
};

/** Whether use may be measured here without asking; undefined where the service has no rule. */
export const fetchConsentPolicy = async (): Promise<'allowed' | 'opt-in' | undefined> => {
  const answer = (await requestJson(addressOf('/init'))) as {
    policy?: { model?: string };
    policyDecision?: object;
  };
  if (!answer.policyDecision || !answer.policy?.model) return undefined;
  return ['none', 'opt-out'].includes(answer.policy.model) ? 'allowed' : 'opt-in';
};

export const saveConsent = async (subjectId: string, isGranted: boolean): Promise<void> => {
  await requestJson(addressOf('/subjects'), {
    type: 'cookie_banner',
    subjectId,
    domain: /^https?:\/\/([^/:]+)/.exec(env$.peek().appBaseUrl)?.[1] ?? '',
    preferences: Object.fromEntries(CONSENT_CATEGORIES.map((category) => [category, isGranted])),
    givenAt: Date.now(),
  });
};
