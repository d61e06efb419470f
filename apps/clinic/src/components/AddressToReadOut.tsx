import { mergeClasses } from '../utils/mergeClasses';
import { Text } from './Text';

/** The length up to which an address fits on one line of a phone in large letters. */
const SHORT_ADDRESS = 18;

/** An address that somebody types on another device. */
export const AddressToReadOut = ({ address, testID }: { address: string; testID?: string }) => (
  <Text
    selectable
    style={{ writingDirection: 'ltr' }}
    testID={testID}
    className={mergeClasses(
      'text-center font-num-bold tracking-wide md:text-3xl',
      address.length > SHORT_ADDRESS ? 'text-xl' : 'text-3xl',
    )}
  >
    {address}
  </Text>
);
