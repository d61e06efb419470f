/*
 * Builds the Arabic texts of the theme and density settings once for each form of address, and
 * picks one by the reader's gender.
 */
import { type ReaderGender, readsFeminine } from '#/library/user/gendered';

/**
 * Only the opening verbs differ between the two forms.
 */
const makeCopy = (choose: string, control: string) =>
  ({
    theme: { title: 'السمة', description: `${choose} مظهر التطبيق المفضل لديك.` },
    density: {
      title: 'كثافة الواجهة',
      description: `${control} بمقدار المسافات وأحجام الأزرار والقوائم. يمكنك اختيار واجهة مضغوطة تعرض محتوًى أكثر على الشاشات الكبيرة، أو واجهة واسعة أسهل للّمس.`,
    },
  }) as const;

const masculine = makeCopy('اختر', 'تحكَّم');
const feminine = makeCopy('اختاري', 'تحكَّمي');

export const appearanceCopy = (gender: ReaderGender) => (readsFeminine(gender) ? feminine : masculine);
