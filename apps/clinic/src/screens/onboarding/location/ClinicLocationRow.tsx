import type { ReaderGender } from '../../../library/user/gendered';
import type { ClinicLocation } from '../form/onboardingForm';

type Props = {
  country: string;
  /** Where the map opens as long as none is chosen. */
  hintedCountry: string | null;
  /** Where a clinic can be. */
  offered: readonly string[];
  value: ClinicLocation | null;
  onChange: (location: ClinicLocation | null) => void;
  error?: string;
  gender: ReaderGender;
};

export function ClinicLocationRow(_: Props) {
  return null;
}
