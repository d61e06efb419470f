export { ProfilePage as default } from '#/screens/account/profile/ProfilePage';
