import { observable, when } from '@legendapp/state';
import { network } from '#/device/network';
import { DOMAIN } from '../environment/environment';
import { persistedDevice$ } from '../storage/persisted';
import { createSubjectId, fetchConsentPolicy, saveConsent } from './consentClient';

/** Whether people are asked before their use of the application is measured. */
export const CONSENT_ENABLED = DOMAIN !== 'sy';

export type ConsentGate = 'pending' | 'allowed' | 'blocked';

export type ConsentRecord = {
  choice?: 'granted' | 'denied';
  /** The back end's rule, which holds until the user chooses. */
  policy?: 'allowed' | 'opt-in';
  /** The choice has not reached the back end yet. */
  unsynced?: boolean;
  subjectId?: string;
};

export const consentGate$ = observable<ConsentGate>(CONSENT_ENABLED ? 'pending' : 'allowed');
/** Whether the user must still be asked for consent. */
export const consentPromptOwed$ = observable(false);
export const nativeConsentRecord$ = persistedDevice$<ConsentRecord>('analyticsConsentRecord', {});

export const gateFromRecord = ({ choice, policy }: ConsentRecord): { gate: ConsentGate; promptOwed: boolean } => {
  if (choice) return { gate: choice === 'granted' ? 'allowed' : 'blocked', promptOwed: false };
  if (policy === 'allowed') return { gate: 'allowed', promptOwed: false };
  if (policy === 'opt-in') return { gate: 'blocked', promptOwed: true };
  return { gate: 'pending', promptOwed: false };
};

const change = (changes: ConsentRecord) => nativeConsentRecord$.set((record) => ({ ...record, ...changes }));

const sendPendingChoice = async () => {
  const { choice, unsynced, subjectId = createSubjectId() } = nativeConsentRecord$.peek();
  if (!choice || !unsynced) return;
  change({ subjectId });
  await saveConsent(subjectId, choice === 'granted');
  // Another choice made meanwhile is on its way by itself.
  if (nativeConsentRecord$.peek().choice === choice) change({ unsynced: false });
};

let hasPolicy = false;

const synchronise = async () => {
  try {
    if (!hasPolicy) {
      const policy = await fetchConsentPolicy();
      hasPolicy = true;
      if (policy) change({ policy });
    }
    await sendPendingChoice();
  } catch {
    // What is known on the device holds until the back end can be reached.
  }
};

let isStarted = false;

/** Keeps the gate in step with what people chose and, until they do, with what the back end requires. */
export const startConsent = () => {
  if (!CONSENT_ENABLED || isStarted) return;
  isStarted = true;
  const follow = () => {
    const { gate, promptOwed } = gateFromRecord(nativeConsentRecord$.peek());
    consentGate$.set(gate);
    consentPromptOwed$.set(promptOwed);
  };
  follow();
  nativeConsentRecord$.onChange(follow);
  void synchronise();
  network.subscribe(({ isReachable }) => {
    if (isReachable) void synchronise();
  });
};

export const recordAnalyticsChoice = async (granted: boolean): Promise<void> => {
  if (!CONSENT_ENABLED) return;
  change({ choice: granted ? 'granted' : 'denied', unsynced: true });
  await sendPendingChoice().catch(() => {});
};

/** Resolves to the gate once it is decided, or as it is after `timeoutMs`. */
export const whenConsentResolved = async (timeoutMs: number): Promise<ConsentGate> => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeIsUp = new Promise((resolve) => {
    timer = setTimeout(resolve, timeoutMs);
  });
  await Promise.race([when(() => consentGate$.get() !== 'pending'), timeIsUp]);
  clearTimeout(timer);
  return consentGate$.peek();
};
