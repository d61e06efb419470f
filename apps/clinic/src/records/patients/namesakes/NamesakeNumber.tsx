import { Suspense } from 'react';
import { lazyPart } from '#/components/lazyPart';
import { FileNumber } from '../FileNumber';

/** Lazy, because it brings the phone numbers of all countries, and few patients have no file number. */
const PhoneNumber = lazyPart(async () => ({
  default: (await import('#/components/phone/PhoneNumber')).PhoneNumber,
}));

/** Whether a row's `patient_number` is a phone number, since the patient has no file number. */
export const isPhone = (number: string) => number.startsWith('+');

/** A row's `patient_number`, behind the patient's name. It is never cut: the name is, where both have no room. */
export const NamesakeNumber = ({ number }: { number: string | null | undefined }) => {
  if (!number) return null;
  if (!isPhone(number)) return <FileNumber number={number} />;
  return (
    <Suspense fallback={null}>
      <PhoneNumber value={number} className="shrink-0 font-num text-typography-500 text-xs" />
    </Suspense>
  );
};
