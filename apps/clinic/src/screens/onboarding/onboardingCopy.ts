/*
 * Holds the Arabic texts of the onboarding steps and picks the wording that suits the reader's
 * gender. Texts that address or describe the reader differently are stored as pairs, and
 * pickForReader reduces a whole group of them to one form. The general texts sit in one constant,
 * while the hub's labels are built at each call, because the patient label also depends on the
 * role: an owner is asked to add the first patient, anyone else a patient.
 */
import { gendered, pickForReader, type ReaderGender } from '#/library/user/gendered';
import type { OnboardingRole } from './form/onboardingForm';

/**
 * In each pair the masculine form comes first and the feminine second, as in "تريد" and "تريدين";
 * swapping them would address readers wrongly without any type error. A plain string suffices
 * where the spelling is the same for both, as in "سنساعدك". When a text changes, both forms have
 * to change with it. The messages about failed saving also promise that nothing entered was lost,
 * so they suit only steps that keep their input after a failure.
 */
const COPY = {
  startQuestion: gendered('كيف تريد أن تبدأ؟', 'كيف تريدين أن تبدئي؟'),
  startOwnDescription: gendered('أنشئ عيادتك، ثم أضف فريقك ومرضاك.', 'أنشئي عيادتك، ثم أضيفي فريقك ومرضاك.'),
  startAssistantTitle: gendered('أعمل مساعدًا في عيادة', 'أعمل مساعدةً في عيادة'),
  startAssistantDescription: 'سنساعدك على الانضمام إلى عيادتك.',
  chooseClinicQuestion: gendered('بأي عيادة تريد أن تبدأ؟', 'بأي عيادة تريدين أن تبدئي؟'),
  chooseClinicSubtitle: 'انضممت إلى أكثر من عيادة، وستُعَدّ كل واحدة منها على حدة.',
  myScheduleQuestion: gendered('متى تعمل في هذه العيادة؟', 'متى تعملين في هذه العيادة؟'),
  signOutConfirm: gendered(
    'ستعود إلى هذه الخطوات عند تسجيل دخولك مجددًا. ما كتبته فيها ولم يُحفظ بعد سيُمسح من هذا الجهاز.',
    'ستعودين إلى هذه الخطوات عند تسجيل دخولك مجددًا. ما كتبتِه فيها ولم يُحفظ بعد سيُمسح من هذا الجهاز.',
  ),
  createClinicFailed: gendered(
    'تعذّر إنشاء العيادة، ولم يُفقد شيء مما كتبته. تحقّق من اتصالك بالإنترنت ثم حاول مرة أخرى.',
    'تعذّر إنشاء العيادة، ولم يُفقد شيء مما كتبتِه. تحقّقي من اتصالك بالإنترنت ثم حاولي مرة أخرى.',
  ),
  profileSaveFailed: gendered(
    'تعذّر حفظ بياناتك، ولم يُفقد شيء مما كتبته. تحقّق من اتصالك بالإنترنت ثم حاول مرة أخرى.',
    'تعذّر حفظ بياناتك، ولم يُفقد شيء مما كتبتِه. تحقّقي من اتصالك بالإنترنت ثم حاولي مرة أخرى.',
  ),
  placeCheckFailed: gendered(
    'تعذّر التحقق من مكان العيادة. تحقّق من اتصالك بالإنترنت ثم حاول مرة أخرى.',
    'تعذّر التحقق من مكان العيادة. تحقّقي من اتصالك بالإنترنت ثم حاولي مرة أخرى.',
  ),
  finishFailed: gendered(
    'تعذّر إنهاء الإعداد. تحقّق من اتصالك بالإنترنت ثم حاول مرة أخرى.',
    'تعذّر إنهاء الإعداد. تحقّقي من اتصالك بالإنترنت ثم حاولي مرة أخرى.',
  ),
  countryPlaceholder: gendered('اختر الدولة', 'اختاري الدولة'),
  cityPlaceholder: gendered('اختر أو اكتب', 'اختاري أو اكتبي'),
  lockedByLocationHint: 'تتبع الموقع المحدَّد على الخريطة.',
  locationOutsideCountries: gendered(
    'هذا الموقع خارج الدول المتاحة، فلم نحفظه. اختر موقعًا آخر.',
    'هذا الموقع خارج الدول المتاحة، فلم نحفظه. اختاري موقعًا آخر.',
  ),
  locationCityUnknown: gendered(
    'حُفظ الموقع، لكن تعذّر تحديد المدينة منه. اختر المدينة بنفسك.',
    'حُفظ الموقع، لكن تعذّر تحديد المدينة منه. اختاري المدينة بنفسك.',
  ),
  locationFailed: gendered(
    'تعذّر تحديد موقعك الآن. حاول مرة أخرى، أو تابع دونه.',
    'تعذّر تحديد موقعك الآن. حاولي مرة أخرى، أو تابعي دونه.',
  ),
  servicesQuestion: gendered('ما الخدمات التي تقدّمها؟', 'ما الخدمات التي تقدّمينها؟'),
  servicesSaveFailed: gendered(
    'تعذّر حفظ الخدمات، ولم يُفقد شيء مما اخترته. حاول مرة أخرى.',
    'تعذّر حفظ الخدمات، ولم يُفقد شيء مما اخترتِه. حاولي مرة أخرى.',
  ),
  expenseCategoriesHint: gendered(
    'اختر ما تدفعه العيادة عادةً، لتعرف أين يذهب مالها.',
    'اختاري ما تدفعه العيادة عادةً، لتعرفي أين يذهب مالها.',
  ),
  resourcesSaveFailed: gendered(
    'تعذّر الحفظ، ولم يُفقد شيء مما اخترته. حاول مرة أخرى.',
    'تعذّر الحفظ، ولم يُفقد شيء مما اخترتِه. حاولي مرة أخرى.',
  ),
  devicesTitle: gendered('استخدم كورفيلان على كل أجهزتك', 'استخدمي كورفيلان على كل أجهزتك'),
} as const;

/** The texts of the first steps, for their reader. */
export const onboardingCopy = (gender: ReaderGender) => pickForReader(COPY, gender);

/**
 * Kept apart from COPY, so the hub's frame can ask for this one sentence with nothing but the
 * gender. The text is wrapped in an object because pickForReader is used on groups of texts here,
 * and the single entry is then read back out.
 */
export const hubQuestion = (gender: ReaderGender) =>
  pickForReader({ question: gendered('من أين تريد أن تبدأ؟', 'من أين تريدين أن تبدئي؟') }, gender).question;

/** The hub's labels by tile. A clinic that somebody joins has patients already: the next one isn't "the first". */
export const hubTileLabels = (gender: ReaderGender, role: OnboardingRole | 'owner') =>
  pickForReader(
    {
      patient: role === 'owner' ? gendered('أضف أول مريض', 'أضيفي أول مريض') : gendered('أضف مريضًا', 'أضيفي مريضًا'),
      reminders: 'تذكير المرضى بمواعيدهم',
      team: 'دعوة الفريق',
      labs: 'المخابر',
      forms: 'النماذج',
      backups: 'النسخ الاحتياطي',
      profile: 'ملفك الشخصي',
      security: 'حماية حسابك',
      devices: 'أجهزتك',
    },
    gender,
  );
