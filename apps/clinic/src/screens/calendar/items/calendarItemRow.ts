type Text = string | null;

/**
 * What the calendar's query tells of an appointment, a task, a time without appointments or an event of a linked
 * calendar.
 */
export type CalendarItemRow = {
  /** Anything else is an appointment. */
  item_type: 'task' | 'member-blocked' | 'calendar-event-remote' | (string & {});
  /** With what `calendarItemKey` puts before it. */
  item_id: string;
  is_all_day: number | null;
  notes: Text;
  task_description: Text;
  task_completed_at: Text;
  /** The day of a task that is due all day, the same in every zone. */
  due_date: Text;
  /** Null if it is nobody's, and for the whole clinic's times. */
  assigned_organization_member_id: Text;
  assigned_doctor_user_id: Text;
  /** The patient's; of a time without appointments, the member's. */
  first_name: Text;
  last_name: Text;
  /** A task has only the moment at which it is due. */
  starts_at: string;
  ends_at: string;
  /**
   * The dates of an item of whole days; the end is the day after the last. Its instants depend on the time zone in
   * which it was entered.
   */
  start_date: Text;
  end_date: Text;

  patient_profile_id: Text;
  treatment_id: Text;
  canceled_at: Text;
  status: Text;
  treatment_assigned_organization_member_id: Text;
  assigned_chair_id: Text;
  chair_hex_color: Text;
  created_at: Text;
  updated_at: Text;
  treatment_type_step_id: Text;
  patient_archived_at: Text;
  treatment_type_id: Text;
  treatment_type_name: Text;

  event_user_id: Text;
  event_user_external_calendar_id: Text;
  event_title: Text;
  event_status: Text;
  event_color: Text;
};
