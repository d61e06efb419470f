export { LinkedDevicesScreen as default } from '#/screens/auth/deviceLink/LinkedDevicesScreen';
