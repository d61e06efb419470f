/*
 * Gathers the notes on new features into one ordered, read-only list and pairs each with a rule
 * for who gets to see it. The rules are functions from a `WhatsNewContext` to a boolean: nothing
 * is decided when the list is built, only when a caller passes in the reader's abilities and the
 * clinic's currencies. Rules that several notes share stand as constants above the list, and the
 * rest are built in place by the same helper. The illustrations, by contrast, are made once, as
 * the module loads. Every note here has a rule, so a reader without the fitting abilities may get
 * none at all.
 */
import { isSyrianPound } from '@quorvelane/domain/currencies';
import type { Ability } from '@quorvelane/domain/permissions';
import Armchair from 'lucide-react-native/icons/armchair';
import BellRing from 'lucide-react-native/icons/bell-ring';
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import CalendarOff from 'lucide-react-native/icons/calendar-off';
import Coins from 'lucide-react-native/icons/coins';
import Hash from 'lucide-react-native/icons/hash';
import ListTodo from 'lucide-react-native/icons/list-todo';
import MessageCircle from 'lucide-react-native/icons/message-circle';
import PiggyBank from 'lucide-react-native/icons/piggy-bank';
import Search from 'lucide-react-native/icons/search';
import Sparkles from 'lucide-react-native/icons/sparkles';
import Stethoscope from 'lucide-react-native/icons/stethoscope';
import Timer from 'lucide-react-native/icons/timer';
import ZoomIn from 'lucide-react-native/icons/zoom-in';
import { AppointmentSearchDescription } from './AppointmentSearchDescription';
import { chipsIllustration, iconIllustration } from './illustrations';
import type { WhatsNewContext, WhatsNewItem } from './whatsNewItem';

/**
 * Takes the abilities first and the context later, so the result fits `shouldRender` as it stands.
 * One ability out of those listed is enough: with two given, a reader who has just the second
 * still passes. A rule that needs several things at once must join calls with `&&`, as the note on
 * the currency does. Called with no abilities it would hide the note from everybody, since `some`
 * is false for an empty list. `can` is taken out of the context and handed on as a bare function,
 * so it must work without `this`.
 */
const whoCan =
  (...abilities: Ability[]) =>
  ({ can }: WhatsNewContext) =>
    abilities.some(can);

/**
 * Either ability will do, because the calendar shows tasks beside appointments: someone who may
 * read all tasks but no appointments still gets the notes on zooming and searching.
 */
const seesCalendar = whoCan({ on: 'appointments', action: 'read_any' }, { on: 'tasks', action: 'read_any' });
/**
 * Asks for adding, not reading: the notes that use it are about filling in the form or blocking
 * out times, which is of no use to someone who can only look.
 */
const addsAppointments = whoCan({ on: 'appointments', action: 'add_any' });
/**
 * Stricter than the rule of the note on reminders, which asks for `view` on the same settings.
 * These notes tell the reader to change something, so they need `edit`.
 */
const setsUpClinic = whoCan({ on: 'organization_settings', action: 'edit' });
const seesMoney = whoCan({ on: 'transactions', action: 'read_any' });

/** The notes on what is new, in the order of their pages. Each needs a row of its type on the server. */
export const whatsNewItems: readonly WhatsNewItem[] = [
  {
    tipType: 'new_syrian_currency_2026',
    header: 'الليرة السورية الجديدة',
    description:
      'كل مئة ليرة قديمة صارت ليرة واحدة جديدة. تُسجَّل المبالغ الآن بالليرة الجديدة، ويبقى ما سُجِّل بالقديمة كما هو، وإلى جانبه كلمة «قديمة».',
    Demonstration: iconIllustration({ icons: [Coins], accent: 'success' }),
    beta: false,
    // Both halves must hold. A clinic that uses the Syrian pound next to another currency passes
    // the first, as one match is enough, while an empty list of currencies fails it. The ability
    // is then checked on the whole context, which is why this rule takes `context` and not just
    // its currencies.
    shouldRender: (context) => context.currencies.some(isSyrianPound) && seesMoney(context),
  },
  {
    tipType: 'appointment_reminders_2026',
    header: 'تذكيرات المواعيد',
    description:
      'تصل إلى المريض رسالة تذكّره بموعده، وأخرى إن تغيّر الموعد أو أُلغي. وقت الإرسال ونصوص الرسائل في صفحة «التذكيرات» من الإعدادات.',
    Demonstration: iconIllustration({ icons: [BellRing, MessageCircle] }),
    beta: false,
    shouldRender: whoCan({ on: 'organization_settings', action: 'view' }),
  },
  {
    tipType: 'member_blocked_times_2026',
    header: 'فترات بلا مواعيد',
    description:
      'إجازة طبيب أو يوم تُغلق فيه العيادة: تُضاف إلى التقويم كما يُضاف الموعد، فيراها الجميع ولا تُقترح فيها مواعيد.',
    Demonstration: iconIllustration({ icons: [CalendarOff], accent: 'warning' }),
    beta: false,
    shouldRender: addsAppointments,
  },
  {
    tipType: 'calendar_tasks_2026',
    header: 'المهام في التقويم',
    description:
      'تظهر المهام في التقويم إلى جانب المواعيد، كلّ مهمة في يومها. ومن زرّ «المهام» أعلى التقويم يمكن إخفاؤها أو عرض غير المكتملة وحدها.',
    Demonstration: iconIllustration({ icons: [ListTodo, CalendarDays] }),
    beta: false,
    shouldRender: whoCan({ on: 'tasks', action: 'read_any' }),
  },
  {
    tipType: 'organization_schedule_2026',
    header: 'ساعات عمل العيادة',
    description:
      'يميّز التقويم ما هو خارج ساعات العمل، وتراعيها المواعيد المقترحة. تُحدَّد أيام العمل وساعاته من «تعديل جدول العمل» في خيارات التقويم.',
    Demonstration: iconIllustration({ icons: [CalendarClock], accent: 'info' }),
    beta: false,
    shouldRender: setsUpClinic,
  },
  {
    tipType: 'smart_scheduling_suggestions_2026',
    header: 'مواعيد مقترحة',
    description:
      'يعرض نموذج الموعد أقرب الأوقات التي تناسب الطبيب والكرسي ومدّة المعالجة. والضغط على أحدها يملأ وقت الموعد.',
    Demonstration: chipsIllustration({
      icon: Sparkles,
      times: [
        { hour: 9, minute: 30 },
        { hour: 11, minute: 0 },
        { hour: 14, minute: 15 },
      ],
      highlightedChip: 1,
    }),
    beta: true,
    shouldRender: addsAppointments,
  },
  {
    tipType: 'appointment_defaults_memory_2026',
    header: 'نموذج يتذكّر',
    description:
      'يبدأ الموعد الجديد بالكرسي الذي اختير للطبيب آخر مرة على هذا الجهاز، وبالمدّة التي حُفظت آخر مرة للخدمة نفسها. ويمكن تغييرهما كالمعتاد.',
    Demonstration: iconIllustration({ icons: [Armchair, Timer], accent: 'success' }),
    beta: false,
    shouldRender: addsAppointments,
  },
  {
    tipType: 'number_and_amount_display_2026',
    header: 'عرض الأرقام والمبالغ',
    description:
      'للعيادة أن تختار شكل الأرقام، وأن تعرض المبالغ كاملةً أو مختصرة. الخياران في «إعدادات التطبيق»، ويسريان على جميع أعضاء العيادة.',
    Demonstration: chipsIllustration({ icon: Hash, chips: ['١٢٣', '123'], highlightedChip: 0, accent: 'info' }),
    beta: false,
    shouldRender: setsUpClinic,
  },
  {
    tipType: 'calendar_zoom_2026',
    header: 'تكبير التقويم',
    description:
      'يكبر التقويم ويصغر بإصبعين، أو بزرّي التكبير والتصغير في خيارات التقويم. و«ملاءمة» تعرض ساعات اليوم كلّها دون تمرير.',
    Demonstration: iconIllustration({ icons: [ZoomIn, CalendarDays] }),
    beta: false,
    shouldRender: seesCalendar,
  },
  {
    tipType: 'patient_and_member_wallets_2026',
    header: 'رصيد المريض وحساب الطبيب',
    description:
      'ما يدفعه المريض مقدّمًا يبقى رصيدًا له، وتُسدَّد منه معالجاته لاحقًا. ولكلّ طبيب حساب يبيّن حصّته من المعالجات وما دُفع له منها.',
    Demonstration: iconIllustration({ icons: [PiggyBank, Stethoscope], accent: 'success' }),
    beta: false,
    shouldRender: whoCan({ on: 'non_own_transactions', action: 'read' }),
  },
  {
    tipType: 'appointment_search_2026',
    header: 'البحث في المواعيد',
    description: <AppointmentSearchDescription />,
    Demonstration: iconIllustration({ icons: [Search, CalendarDays] }),
    beta: false,
    shouldRender: seesCalendar,
  },
];
