export { MemberIndexRedirect as default } from '#/screens/transactions/members/MemberIndexRedirect';
