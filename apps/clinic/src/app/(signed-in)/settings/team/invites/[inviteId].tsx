export { ShareInvitePage as default } from '#/screens/clinicSettings/team/invites/share/ShareInvitePage';
