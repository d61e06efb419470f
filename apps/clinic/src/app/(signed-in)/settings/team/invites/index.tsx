export { Invites as default } from '#/screens/clinicSettings/team/invites/Invites';
