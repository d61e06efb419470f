export { Members as default } from '#/screens/clinicSettings/team/members/Members';
