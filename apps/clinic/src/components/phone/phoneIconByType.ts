/*
 * Chooses the landline icon for numbers recognized as fixed lines, otherwise the plain phone icon.
 */
import { isPhoneNumberOfType } from '@quorvelane/phone/phoneNumbers';
import Phone from 'lucide-react-native/icons/phone';
import { LandlineIcon } from '../icons';

export const phoneIconByType = (phone: string) => (isPhoneNumberOfType(phone, ['FIXED_LINE']) ? LandlineIcon : Phone);
