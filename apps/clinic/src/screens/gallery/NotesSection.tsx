/*
 * Keeps a list of notes in component state and shows it above the keyboard shortcut sample and a
 * framed row of mini apps. Text typed into the quick add input is trimmed and appended to the
 * list, and each row then edits or deletes its own entry by array index. The sidebar and the rail
 * receive the same `apps` array, so both offer the same entries.
 */
import Bot from 'lucide-react-native/icons/bot';
import ListTodo from 'lucide-react-native/icons/list-todo';
import { useState } from 'react';
import { View } from 'react-native';
import { MiniAppRail } from '#/components/miniApps/MiniAppRail';
import { MiniAppSidebar } from '#/components/miniApps/MiniAppSidebar';
import type { MiniAppDescriptor } from '#/components/miniApps/miniAppSidebar';
import { QuickAddInput } from '#/components/notes/QuickAddInput';
import { Text } from '#/components/Text';
import { NoteRow } from '#/records/treatments/notes/NoteRow';
import { Shortcuts } from './Shortcuts';

/**
 * Built once at module level, so the array and its render functions keep the same identity on each
 * render.
 */
const apps: MiniAppDescriptor[] = [
  { key: 'tasks', title: 'المهام', icon: ListTodo, render: () => <Text className="p-4">مهامّ اليوم</Text> },
  { key: 'ai-chat', title: 'المساعد', icon: Bot, render: () => <Text className="p-4">قريبًا</Text> },
];

export function NotesSection() {
  const [notes, setNotes] = useState(['ألم عند شرب الماء البارد']);
  // Index of the row in edit mode, or undefined when there is none. A single number means that
  // opening one row closes the other.
  const [editing, setEditing] = useState<number>();
  const [text, setText] = useState('');
  return (
    <>
      <QuickAddInput
        value={text}
        onChangeText={setText}
        placeholder="ملاحظة جديدة"
        submitLabel="إضافة"
        icon={ListTodo}
        inputTestID="quick-add"
        isSubmitDisabled={!text.trim()}
        onSubmit={() => {
          // Repeats the test behind `isSubmitDisabled`, so a submit that still reaches this
          // handler with only spaces adds nothing: "   " trims to an empty string, which is falsy.
          if (!text.trim()) return;
          // Builds a new array, because React skips the render when state keeps the same
          // reference.
          setNotes([...notes, text.trim()]);
          setText('');
        }}
      />
      <View>
        {notes.map((body, index) => (
          <NoteRow
            // biome-ignore lint/suspicious/noArrayIndexKey: these notes have no other id
            key={index}
            note={{
              id: String(index),
              body,
              created_at: '2026-12-22T10:00:00Z',
              author_user_id: null,
              author_first_name: 'لينا',
              author_last_name: 'الأحمد',
            }}
            canEdit
            isEditing={editing === index}
            onBeginEdit={() => setEditing(index)}
            onEndEdit={() => setEditing(undefined)}
            onSave={(changed) => setNotes((all) => all.map((note, other) => (other === index ? changed : note)))}
            onDelete={() => setNotes((all) => all.filter((_, other) => other !== index))}
          />
        ))}
      </View>
      <Shortcuts />
      <View className="h-72 flex-row rounded-lg border border-outline-200">
        <View className="flex-1 items-center justify-center">
          <Text className="text-sm text-typography-500">الشاشة الرئيسية</Text>
        </View>
        <MiniAppSidebar apps={apps} />
        <MiniAppRail apps={apps} />
      </View>
    </>
  );
}
