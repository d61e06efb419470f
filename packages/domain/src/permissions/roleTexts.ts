import { type MemberRole, ROLE_OF_MEMBER_AR, sortRoleSet } from './roles.ts';

/** Shown when somebody is given a role. They must agree with `ROLE_DEFAULTS`. */
export const ROLE_DESCRIPTION_AR: Readonly<Record<MemberRole, string>> = {
  owner: 'مالك العيادة. صلاحيات كاملة على كل شيء، وغير قابلة للتعديل.',
  admin: 'صلاحيات كاملة على البيانات وأعضاء الفريق، باستثناء إدارة الصلاحيات والنسخ الاحتياطية وسِجلّ التغييرات.',
  doctor: 'يدير ما يخصّه من معالجات ومواعيد ومعاملات مالية. يرى المرضى ومعلومات الزملاء الأساسية.',
  assistant: 'يدير المرضى والمواعيد والمعالجات والمعاملات المالية. يرى الخدمات والوسوم.',
};

const textOf = (texts: Readonly<Record<MemberRole, string>>, role: string): string | undefined =>
  Object.hasOwn(texts, role) ? texts[role as MemberRole] : undefined;

/** The name of a role; undefined for roles that this version doesn't know. */
export const mapRole = (role: string) => textOf(ROLE_OF_MEMBER_AR, role);
export const mapRoleDescription = (role: string) => textOf(ROLE_DESCRIPTION_AR, role);

/** A key for a set of roles, in whatever order they come. */
export const roleSetKey = (roles: readonly string[]): string => sortRoleSet(roles).join(',');
