import './pressHeldKeys';

export { RadixModal } from './RadixModal';
export { radixPopups } from './radixPopups';
