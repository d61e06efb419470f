export { StorageScreen as default } from '#/screens/account/storage/StorageScreen';
