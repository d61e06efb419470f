import { gendered } from '#/library/user/gendered';

/** Texts that address the person who invites. */
export const INVITER_COPY = {
  codeExpired: gendered(
    'انتهت صلاحية هذا الرمز، فلا تشاركه. أنشئ رمزًا جديدًا لمتابعة الدعوة.',
    'انتهت صلاحية هذا الرمز، فلا تشاركيه. أنشئي رمزًا جديدًا لمتابعة الدعوة.',
  ),
  /** "{left}" stands for the time left. */
  codeLeft: gendered(
    'تنتهي صلاحية الرمز خلال {left}. يمكنك إنشاء رمز جديد عند انتهاء صلاحيته.',
    'تنتهي صلاحية الرمز خلال {left}. يمكنكِ إنشاء رمز جديد عند انتهاء صلاحيته.',
  ),
  /** "Ask": the start of instructions for the invited person. */
  ask: gendered('اطلب من', 'اطلبي من'),
};
