/** A part of the FHIR resource of the same name. */
export type QuestionnaireItem = {
  /**
   * Has to be unique within one questionnaire, nested items included, because answers and
   * `enableWhen` find an item by it.
   */
  linkId: string;
  text: string;
  type: 'group' | 'string' | 'text' | 'boolean' | 'integer' | 'date' | 'choice';
  required?: true;
  readOnly?: true;
  answerOption?: readonly { valueCoding: { code: string; display: string } }[];
  /**
   * `question` holds the `linkId` of another item; this one applies only while that item's answer
   * equals `answerBoolean`.
   */
  enableWhen?: readonly { question: string; operator: '='; answerBoolean: boolean }[];
  item?: readonly QuestionnaireItem[];
};

/**
 * Derives each code from its label by turning every run of whitespace into one hyphen, so 'غير
 * محدّد' gets the code 'غير-محدّد' and a single word is its own code. Rewording a label therefore
 * changes its code too, and answers kept under the old code no longer match.
 */
const options = (...displays: string[]) =>
  displays.map((display) => ({ valueCoding: { code: display.replace(/\s+/g, '-'), display } }));

/** Every questionnaire begins with it. */
const PATIENT_INFO: QuestionnaireItem = {
  linkId: 'patient-info',
  text: 'معلومات المريض',
  type: 'group',
  readOnly: true,
  item: [
    { linkId: 'patient-first-name', text: 'الاسم الأول', type: 'string', required: true, readOnly: true },
    { linkId: 'patient-last-name', text: 'اسم العائلة', type: 'string', readOnly: true },
    { linkId: 'patient-middle-name', text: 'اسم الأب', type: 'string', readOnly: true },
    { linkId: 'patient-date-of-birth', text: 'تاريخ الميلاد', type: 'date', readOnly: true },
    {
      linkId: 'patient-gender',
      text: 'الجنس',
      type: 'choice',
      readOnly: true,
      answerOption: [
        { valueCoding: { code: 'male', display: 'ذكر' } },
        { valueCoding: { code: 'female', display: 'أنثى' } },
      ],
    },
  ],
};

/**
 * Puts the one shared `PATIENT_INFO` object, not a copy, before the given items, so changing it in
 * place would change every form. New items must not reuse its `patient-` link ids.
 */
const questionnaire = (title: string, ...item: QuestionnaireItem[]) => ({
  resourceType: 'Questionnaire',
  status: 'active',
  title,
  item: [PATIENT_INFO, ...item],
});
export type Questionnaire = ReturnType<typeof questionnaire>;

/**
 * The name of the medicine is asked for only after a yes to `q-allergy`; renaming that id means
 * renaming it in `enableWhen` as well.
 */
export const HEALTH_FORM = questionnaire(
  'الاستمارة الصحّية',
  { linkId: 'q-allergy', text: 'هل لديك حسّاسية من دواء؟', type: 'boolean', required: true },
  {
    linkId: 'q-allergy-name',
    text: 'من أيّ دواء؟',
    type: 'string',
    enableWhen: [{ question: 'q-allergy', operator: '=', answerBoolean: true }],
  },
  { linkId: 'q-medicines', text: 'كم دواءً تتناول يوميًا؟', type: 'integer' },
  { linkId: 'q-smoking', text: 'التدخين', type: 'choice', answerOption: options('لا أدخّن', 'أحيانًا', 'يوميًا') },
  { linkId: 'q-last-visit', text: 'آخر زيارة لطبيب أسنان', type: 'date' },
);

export const DIAGNOSIS_FORM = questionnaire(
  'بطاقة تشخيص',
  { linkId: 'q-complaint', text: 'الشكوى الرئيسية', type: 'text', required: true },
  { linkId: 'q-percussion', text: 'ألم عند القرع', type: 'boolean' },
  { linkId: 'q-vitality', text: 'حيوية السن', type: 'choice', answerOption: options('حيّ', 'متموّت', 'غير محدّد') },
  { linkId: 'q-pocket', text: 'عمق الجيب (مم)', type: 'integer' },
);

export const COMPLAINTS = ['ألم ليلي نابض', 'حساسية للبارد', 'كسر في السن', 'انتفاخ في اللثة'];
export const MEDICINES = ['بنسلين', 'أسبرين', 'سلفا'];
