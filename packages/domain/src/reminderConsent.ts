type Instant = string | null | undefined;
type Consent = { agreed_to_reminders_at?: Instant; reminders_opted_out_at?: Instant };

const timeOf = (instant: Instant) => (instant ? Date.parse(instant) : undefined);

/** Whether a patient may be sent messages about appointments: only an agreement later than an opt-out counts. */
export const hasEffectiveReminderConsent = (patient: Consent): boolean => {
  const agreed = timeOf(patient.agreed_to_reminders_at);
  const optedOut = timeOf(patient.reminders_opted_out_at);
  return agreed !== undefined && (optedOut === undefined || agreed > optedOut);
};

/** Whether the patient stopped the messages and has not agreed again since. */
export const isReminderOptOutActive = (patient: Consent): boolean =>
  Boolean(patient.reminders_opted_out_at) && !hasEffectiveReminderConsent(patient);
