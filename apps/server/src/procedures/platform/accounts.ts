import {
  assignmentSchema,
  emailSchema,
  nameSchema,
  passwordSchema,
  phoneSchema,
} from '@quorvelane/superadmin-db/accountForms';
import { z } from 'zod';
import { operator, router } from '../base.ts';
import { toBuild } from './toBuild.ts';

const user = z.object({ userId: z.uuid() });
const autoConfirm = z.boolean();

/** What operators put right in somebody's account. */
export const accountsRouter = router({
  updateProfile: operator('users.updateProfile')
    .input(user.extend({ firstName: nameSchema, lastName: nameSchema, completeOnboarding: z.boolean() }))
    .mutation((): void => toBuild()),
  changeEmail: operator('users.changeEmail')
    .input(user.extend({ email: emailSchema, autoConfirm }))
    .mutation((): void => toBuild()),
  setPhone: operator('users.setPhone')
    .input(user.extend({ phone: phoneSchema, autoConfirm }))
    .mutation((): void => toBuild()),
  setPassword: operator('users.setPassword')
    .input(user.extend({ password: passwordSchema }))
    .mutation((): void => toBuild()),
  assign: operator('users.assign')
    .input(user.and(assignmentSchema))
    .mutation((): void => toBuild()),
  removeMembership: operator('users.removeMembership')
    .input(user.extend({ membershipId: z.uuid() }))
    .mutation((): void => toBuild()),
});
