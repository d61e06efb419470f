export { LinkedDevicesScreen as default } from '../../../screens/deviceLink/LinkedDevicesScreen';
