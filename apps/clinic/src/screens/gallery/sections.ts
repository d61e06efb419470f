import type { ComponentType } from 'react';
import { AgendaSection } from './AgendaSection';
import { AllDaySection } from './AllDaySection';
import { AppointmentsSection } from './AppointmentsSection';
import { BlocksSection } from './BlocksSection';
import { ButtonsSection } from './ButtonsSection';
import { CalendarFrameSection } from './CalendarFrameSection';
import { CalendarHoursSection } from './CalendarHoursSection';
import { CalendarValuesSection } from './CalendarValuesSection';
import { ChartsSection } from './ChartsSection';
import { ExportSection } from './ExportSection';
import { FieldsSection } from './FieldsSection';
import { FilesSection } from './FilesSection';
import { FilterPillsSection } from './FilterPillsSection';
import { FormsSection } from './FormsSection';
import { FrameSection } from './FrameSection';
import { HomeWidgetSection } from './HomeWidgetSection';
import { IconsSection } from './IconsSection';
import { LayersSection } from './LayersSection';
import { ListsSection } from './ListsSection';
import { MoneySection } from './MoneySection';
import { NotesSection } from './NotesSection';
import { PermissionsSection } from './PermissionsSection';
import { PickersSection } from './PickersSection';
import { PreferencesSection } from './PreferencesSection';
import { RowsSection } from './RowsSection';
import { StatesSection } from './StatesSection';
import { TabsSection } from './TabsSection';
import { TeethSection } from './TeethSection';
import { ToothNumbersSection } from './ToothNumbersSection';
import { TypeSection } from './TypeSection';
import { WeekSection } from './WeekSection';
import { WorkingHoursSection } from './WorkingHoursSection';

/** The sections of the gallery, which show every component in every state. Add new components to one of them. */
export const sections: readonly { id: string; title: string; Section: ComponentType }[] = [
  { id: 'buttons', title: 'الأزرار والتصفية', Section: ButtonsSection },
  { id: 'filter-pills', title: 'تصفية القوائم', Section: FilterPillsSection },
  { id: 'fields', title: 'الحقول', Section: FieldsSection },
  { id: 'preferences', title: 'التفضيلات', Section: PreferencesSection },
  { id: 'pickers', title: 'التواريخ والمبالغ والهواتف', Section: PickersSection },
  { id: 'calendar-values', title: 'التواريخ والأوقات بقيم بسيطة', Section: CalendarValuesSection },
  { id: 'forms', title: 'النماذج', Section: FormsSection },
  { id: 'layers', title: 'النوافذ والقوائم', Section: LayersSection },
  { id: 'frame', title: 'إطار الشاشات', Section: FrameSection },
  { id: 'lists', title: 'الشارات والتبويبات', Section: ListsSection },
  { id: 'week', title: 'شبكة التقويم', Section: WeekSection },
  { id: 'blocks', title: 'المواعيد في التقويم', Section: BlocksSection },
  { id: 'agenda', title: 'المواعيد قائمةً', Section: AgendaSection },
  { id: 'all-day', title: 'ما يدوم طوال اليوم', Section: AllDaySection },
  { id: 'calendar-frame', title: 'إطار التقويم', Section: CalendarFrameSection },
  { id: 'calendar-hours', title: 'الدوام وأوقات الصلاة في التقويم', Section: CalendarHoursSection },
  { id: 'working-hours', title: 'جدول العمل', Section: WorkingHoursSection },
  { id: 'appointments', title: 'حجز المواعيد', Section: AppointmentsSection },
  { id: 'tabs', title: 'صفحة بتبويبات', Section: TabsSection },
  { id: 'rows', title: 'الصفوف والأقسام', Section: RowsSection },
  { id: 'charts', title: 'الرسوم', Section: ChartsSection },
  { id: 'money', title: 'المبالغ وأسعار الصرف', Section: MoneySection },
  { id: 'export', title: 'ترتيب القوائم وتصديرها', Section: ExportSection },
  { id: 'notes', title: 'الملاحظات والأدوات الجانبية', Section: NotesSection },
  { id: 'files', title: 'الملفات', Section: FilesSection },
  { id: 'teeth', title: 'الأسنان', Section: TeethSection },
  { id: 'tooth-numbers', title: 'أرقام الأسنان', Section: ToothNumbersSection },
  { id: 'permissions', title: 'الصلاحيات', Section: PermissionsSection },
  { id: 'home-widget', title: 'على شاشة الهاتف', Section: HomeWidgetSection },
  { id: 'states', title: 'الحالات الخاصة', Section: StatesSection },
  { id: 'type', title: 'الخطوط والألوان', Section: TypeSection },
  { id: 'icons', title: 'الأيقونات', Section: IconsSection },
];
