type Text = string | null;

/** A row of the calendar's query: an appointment, a task, a blocked time or an event of an external calendar. */
export type CalendarItemRow = {
  /** Anything else is an appointment. */
  item_type: 'task' | 'member-blocked' | 'calendar-event-remote' | (string & {});
  /** The item's id with the prefix of its kind, as `calendarItemKey` builds it. */
  item_id: string;
  is_all_day: number | null;
  notes: Text;
  task_description: Text;
  task_completed_at: Text;
  /** The date of a task that is due on a day, not at a time. It is the same in every time zone. */
  due_date: Text;
  /** Null for an item without an assignee, and for a time in which the whole clinic is closed. */
  assigned_organization_member_id: Text;
  assigned_doctor_user_id: Text;
  /** The name of the patient, or of a blocked time's member. */
  first_name: Text;
  last_name: Text;
  /** For a task, both are the moment at which it is due. */
  starts_at: string;
  ends_at: string;
  /** The dates of an all-day item, whose moments depend on a time zone. `end_date` is the day after the last. */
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
  patient_number: Text;
  treatment_type_id: Text;
  treatment_type_name: Text;

  event_user_id: Text;
  event_user_external_calendar_id: Text;
  event_title: Text;
  event_status: Text;
  event_color: Text;
};
