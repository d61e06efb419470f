/*
 * Takes the text of a new task and stores it with the viewer as both creator and assignee. The
 * field is emptied before the write has finished, so several writes may be under way at once. If
 * one fails, its text returns to the field, in front of what was typed since.
 */
import Send from 'lucide-react-native/icons/send-horizontal';
import { useState } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon } from '#/components/Button';
import { validateLength } from '#/components/forms/validators';
import { TextBox } from '#/components/TextBox';
import { tellFailure } from '#/components/tellFailure';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { submitTask } from '#/records/tasks/submitTask';

const ADD_TASK = 'إضافة مهمة';

/** The field for a new task. It is assigned to the viewer, and comes before all others. */
export function TaskComposer() {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const memberId = usePermissionChecker()?.memberId ?? null;
  const { trackEvent } = useTracking();
  const [text, setText] = useState('');
  // Spaces alone don't make a task, and without a member id there is nobody to assign it to.
  const isReady = Boolean(text.trim() && memberId);

  const add = async () => {
    // Enter calls this as well, whether or not the button is disabled.
    if (!isReady) return;
    // Checked before the field is emptied, so that a text that is too long stays there to be
    // shortened.
    const fault = validateLength(text);
    if (fault) return showToast({ id: 'not-changed', text: fault, tone: 'error' });
    // At once: during a first sync the write may take seconds, and people type the next task meanwhile.
    setText('');
    const values = { description: text, notes: null, assigned_organization_member_id: memberId };
    // The promise is awaited twice below, for its failure and for its result, but the task is
    // written once.
    const write = submitTask(db, { organizationId, createdByMemberId: memberId, values });
    // After a failure the field is read through the updater, as this closure knows only the text
    // that was sent: "gloves" sent and "lamp" typed since give "gloves lamp".
    if (await tellFailure('Tasks', write, 'تعذّرت إضافة المهمة. بقي ما كُتب كما هو')) {
      trackEvent('task:created', await write);
    } else setText((typed) => (typed ? `${text} ${typed}` : text));
  };
  return (
    <View className="shrink-0 flex-row gap-2 pt-3">
      <TextBox
        value={text}
        onChangeText={setText}
        placeholder={ADD_TASK}
        aria-label={ADD_TASK}
        returnKeyType="send"
        submitBehavior="submit"
        onSubmitEditing={add}
        className="min-w-0 flex-1"
        testID="dashboard-task-composer"
      />
      <Button
        isDisabled={!isReady}
        onPress={add}
        aria-label={ADD_TASK}
        className="w-11 px-0"
        testID="dashboard-task-add"
      >
        <ButtonIcon as={Send} className="rtl:-scale-x-100" />
      </Button>
    </View>
  );
}
