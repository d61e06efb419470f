import { randomUUID } from 'node:crypto';
import { mobilePhoneSchema } from '@quorvelane/phone/mobilePhoneSchema';
import { z } from 'zod';
import { accountAsker } from '../auth/accountAsker.ts';
import { foldPhone } from '../auth/contacts.ts';
import { clinicPhoneMessage } from '../auth/messages.ts';
import { oneTimeCodesOf } from '../auth/oneTimeCodes.ts';
import type { Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { ApiError } from './ApiError.ts';
import { member, router } from './base.ts';
import { NO_CODES_TO_NUMBERS, sendCodesFor } from './sendCodesFor.ts';

const REFUSALS = {
  tooMany: 'أُرسلت إلى هذا الرقم رموز كثيرة. يمكن إعادة المحاولة بعد أقل من ساعة.',
  noPhones: `${NO_CODES_TO_NUMBERS}، ولذلك لا يمكن توثيق الرقم.`,
};
const WRONG_CODE = 'الرمز غير صحيح.';
const NO_CODE = 'انتهت صلاحية الرمز. يلزم طلب رمز جديد.';
const SILENT_CLINIC = 'لا تُرسَل أي رسالة من هذه العيادة، ولذلك لا يمكن توثيق رقم لها.';

/** Refuses simulated clinics, which send no messages: the numbers in a copy may belong to strangers. */
const requireRealClinic = ({ rows }: Services, organizationId: string) => {
  const clinic = rows.read('organizations', organizationId);
  if ((clinic?.simulation ?? 'none') !== 'none') throw new ApiError('CONFLICT', {}, SILENT_CLINIC);
  return clinic;
};

const requireNumber = ({ rows }: Services, organizationId: string, phoneNumberId: string) => {
  const number = rows.find('org_phone_numbers', { id: phoneNumberId, organization_id: organizationId })[0];
  if (!number?.value) throw new ApiError('NOT_FOUND');
  return { ...number, value: number.value };
};

const oneNumber = z.object({ phoneNumberId: z.string() });

/**
 * The numbers at which a clinic's patients are told to call it. Devices read them but can't write them: a clinic may
 * only name a number after entering the code that was sent there.
 */
export const organizationPhoneNumbersRouter = router({
  upsert: member('organization_settings.edit')
    .input(z.object({ phone: mobilePhoneSchema }))
    .mutation(({ ctx: { services, session }, input: { organizationId, phone } }) => {
      requireRealClinic(services, organizationId);
      const known = services.rows.find('org_phone_numbers', { organization_id: organizationId, value: phone })[0];
      if (known) return { phoneNumberId: known.id, isVerified: Boolean(known.verified_at) };
      const id = randomUUID();
      const at = new Date().toISOString();
      const row = { organization_id: organizationId, value: phone, verified_at: null, created_at: at, updated_at: at };
      const actor = { userId: session.userId, batchId: randomUUID() };
      applyChange(services, actor, { table: 'org_phone_numbers', id, row });
      return { phoneNumberId: id, isVerified: false };
    }),

  /**
   * Answers the seconds until another code can be sent. Until then a call sends none, and the last code stays valid.
   */
  sendVerificationCode: member('organization_settings.edit')
    .input(oneNumber)
    .mutation(async ({ ctx: { services, session, address }, input: { organizationId, phoneNumberId } }) => {
      const { store, outbox } = services;
      const clinic = requireRealClinic(services, organizationId);
      const { id, value } = requireNumber(services, organizationId, phoneNumberId);
      // Numbers that were stored earlier may be landlines.
      const fault = mobilePhoneSchema.safeParse(value).error?.issues[0]?.message;
      if (fault) throw new ApiError('CONFLICT', {}, fault);
      const codes = oneTimeCodesOf(store);
      if (!codes.secondsToNext('clinic_phone', id)) {
        const phone = foldPhone(value);
        await sendCodesFor(services, { contact: { phone }, ...REFUSALS }, () => {
          const issued = codes.issue({
            purpose: 'clinic_phone',
            contact: id,
            recipient: phone,
            asker: accountAsker(services, session.userId, address, phone),
          });
          outbox.send(clinicPhoneMessage(phone, clinic?.name ?? '', issued.code));
          return [issued];
        });
      }
      return { retryAfterSeconds: codes.secondsToNext('clinic_phone', id) };
    }),

  verify: member('organization_settings.edit')
    .input(oneNumber.extend({ code: z.string() }))
    .mutation(({ ctx: { services, session }, input: { organizationId, phoneNumberId, code } }) => {
      const number = requireNumber(services, organizationId, phoneNumberId);
      // The answer to the first call may have been lost on its way.
      if (number.verified_at) return;
      const codes = oneTimeCodesOf(services.store);
      if (!codes.confirm('clinic_phone', number.id, code)) {
        const isAwaited = codes.isAwaited('clinic_phone', number.id);
        throw new ApiError('BAD_REQUEST', {}, isAwaited ? WRONG_CODE : NO_CODE);
      }
      const at = new Date().toISOString();
      applyChange(
        services,
        { userId: session.userId, batchId: randomUUID() },
        { table: 'org_phone_numbers', id: number.id, row: { ...number, verified_at: at, updated_at: at } },
      );
    }),
});
