/**
 * Builds the console's addresses from one root, and pairs some of them with the titles that a page
 * shows for its parent. SuperadminScreen falls back to `section` for pages that name no parent.
 */
const ROOT = '/settings/superadmin';

/** The addresses of the operators' console. */
export const superadminPaths = {
  root: ROOT,
  users: `${ROOT}/users`,
  // For 'u1' this gives '/settings/superadmin/users/u1'. The const assertion keeps the pattern in
  // the type, where a plain template would widen to string.
  user: (userId: string) => `${ROOT}/users/${userId}` as const,
  clinics: `${ROOT}/clinics`,
  clinic: (orgId: string) => `${ROOT}/clinics/${orgId}` as const,
  teamMembers: `${ROOT}/team-members`,
  signupReviews: `${ROOT}/signup-reviews`,
  signupGate: `${ROOT}/signup-gate`,
  clientCapabilities: `${ROOT}/client-capabilities`,
  alerts: `${ROOT}/alerts`,
  admins: `${ROOT}/admins`,
  clone: `${ROOT}/clone`,
  appReview: `${ROOT}/app-review`,
  appReviewSet: (setId: string) => `${ROOT}/app-review/${setId}` as const,
} as const;

/** The parents of the console's pages. */
export const superadminParents = {
  section: { href: superadminPaths.root, title: 'إدارة المنصّة' },
  users: { href: superadminPaths.users, title: 'المستخدمون' },
  appReview: { href: superadminPaths.appReview, title: 'مراجعة المتجر' },
  clinics: { href: superadminPaths.clinics, title: 'العيادات' },
  // A function, unlike the parents above, because its address depends on the user; the title is
  // the same for all users.
  user: (userId: string) => ({ href: superadminPaths.user(userId), title: 'تفاصيل المستخدم' }),
  clinic: (orgId: string) => ({ href: superadminPaths.clinic(orgId), title: 'تفاصيل العيادة' }),
} as const;
