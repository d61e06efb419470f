import { WholeParts } from '#/components/lists/WholeParts';
import { PhoneNumber } from '#/components/phone/PhoneNumber';
import { FileNumber } from '../FileNumber';
import type { Namesake } from './useNamesakes';

/** The file and phone number of a patient, below a name that several patients have. */
export const NamesakeNumbers = ({ org_local_id, phone_number }: Namesake) => (
  <WholeParts>
    {org_local_id && <FileNumber number={org_local_id} />}
    {phone_number && <PhoneNumber value={phone_number} className="font-num text-typography-500 text-xs" />}
  </WholeParts>
);
