/*
 * Builds the operator's two HTML pages: the list of conversations grouped by state, and one
 * conversation with its messages and forms. The routes hand in finished data, and both builders
 * pass their content through `page`, which adds the shared style, the script and the nonce. The
 * script matches parts marked `data-live` by their ids, so an id has to be unique on the page and
 * the same from one rendering to the next. Text put into an `html` template is escaped there,
 * which is why names and messages are inserted as they are.
 */
import { html } from 'hono/html';
import { localPage } from '../http/localPage.ts';
import { type AttachedFile, type Conversation, MAX_MESSAGE_LENGTH, type Message } from './conversations.ts';
import { fileAddress, thumbnailAddress } from './fileRoutes.ts';
import { operatorScript } from './operatorScript.ts';
import { previewOf } from './toWire.ts';

/**
 * The browser script spells this path out when it asks for the version, so the two have to change
 * together.
 */
export const OPERATOR_PATH = '/helpdesk';

/** A conversation, with what the page shows of its user. */
export type Talk = Conversation & { name: string; clinic: string | null; version: string | null };

/**
 * No time zone is given, so times appear in that of the server's process.
 */
const time = new Intl.DateTimeFormat('ar-SY', { dateStyle: 'medium', timeStyle: 'short' });
const count = new Intl.NumberFormat('ar-SY');

/**
 * The attribute keeps the exact timestamp for machines. A string that is no date makes `format`
 * throw, and the page with it.
 */
const timeOf = (at: string) => html`<time datetime="${at}">${time.format(new Date(at))}</time>`;

/**
 * Scroll anchoring is off because the script corrects the scroll position itself after a renewal.
 * The link's `::after` covers its whole `li`, which makes the entire card clickable and needs the
 * `position: relative` there. Previews are cut after two lines, a limit that `#messages li p`
 * lifts for full messages. The name field disappears by CSS alone while the assistant is chosen,
 * but is still sent.
 */
const extraStyle = `
  html { overflow-anchor: none; }
  h2 { margin-top: 1.5rem; }
  li { position: relative; }
  li header + p { display: -webkit-box; -webkit-box-orient: vertical; -webkit-line-clamp: 2; overflow: hidden; }
  li a.whole { font-weight: 600; font-size: 1.05rem; text-decoration: none; }
  li a.whole::after { content: ''; position: absolute; inset: 0; border-radius: .75rem; }
  li:has(a.whole:focus-visible) { outline: 2px solid; }
  li:has(a.whole:hover), li.answer { background: color-mix(in srgb, currentColor 7%, transparent); }
  #messages li { max-width: 85%; justify-self: start; }
  #messages li.answer { justify-self: end; }
  #messages li p { display: block; }
  li img { display: block; max-width: 100%; max-height: 16rem; margin-top: .5rem; border-radius: .5rem; }
  li a.file { display: block; margin-top: .5rem; overflow-wrap: anywhere; }
  textarea, input:not([type=radio]) { display: block; width: 100%; min-height: 2.75rem; margin-top: .25rem; padding: .5rem .75rem; border: 1px solid; border-radius: .5rem; background: none; color: inherit; font: inherit; }
  textarea { resize: vertical; }
  fieldset { display: flex; flex-wrap: wrap; gap: 0 1.5rem; margin: 0; padding: 0; border: 0; }
  fieldset label { display: flex; align-items: center; gap: .5rem; min-height: 2.75rem; }
  form:has([value=ai_assistant]:checked) .name { display: none; }
  form button { text-align: center; }
  #state { display: flex; flex-wrap: wrap; align-items: center; gap: .75rem; margin-top: .75rem; }
  [role=alert] { margin: 0; font-weight: 600; }
  [role=alert]:empty { display: none; }
`;

/** Parts with `data-live` are renewed when something happens; whatever stands outside stays as it is. */
const page = (nonce: string, title: string, content: ReturnType<typeof html>) =>
  localPage({ title, nonce, content, script: operatorScript, extraStyle });

/**
 * Both conditions count: a snoozed conversation with `waiting_since` set is not listed as waiting.
 */
const isWaiting = ({ status, waiting_since }: Conversation) => status === 'open' && waiting_since !== null;

/**
 * The `bdi` keeps a version such as "1.2.3 / 1.2.4" in left-to-right order within the Arabic line.
 */
const originOf = ({ clinic, version }: Talk) => {
  const place = clinic ?? 'دون عيادة';
  return version ? html`${place} · الإصدار <bdi dir="ltr">${version}</bdi>` : place;
};

/**
 * The last message is required here, so a conversation without messages cannot be listed.
 */
type ListedTalk = Talk & { last: Message };

/**
 * The time shown is the start of the wait for a waiting conversation, and that of the last message
 * otherwise. The second check of `waiting_since` is for the type checker, since `isWaiting`
 * returns a plain boolean. The link has an id of its own so that the script can give it the focus
 * back after a renewal.
 */
const talkItem = (talk: ListedTalk) => html`
  <li id="talk-${talk.id}">
    <a class="whole" id="open-${talk.id}" href="${OPERATOR_PATH}/${talk.id}"><bdi>${talk.name}</bdi></a>
    <header>
      <span>${originOf(talk)}</span>
      ${timeOf(isWaiting(talk) && talk.waiting_since ? talk.waiting_since : talk.last.created_at)}
    </header>
    <p dir="auto">${previewOf(talk.last)}</p>
  </li>
`;

/**
 * Compares timestamps as text, which gives the order of time as long as they share one ISO format
 * and zone.
 */
const byTime = (timeOfTalk: (talk: ListedTalk) => string) => (one: ListedTalk, other: ListedTalk) =>
  timeOfTalk(one).localeCompare(timeOfTalk(other));
/**
 * Called as it stands, this puts the oldest last message first; `others` swaps the arguments to
 * get the newest on top.
 */
const newestFirst = byTime(({ last }) => last.created_at);
/**
 * The fallback satisfies the type: what `isWaiting` lets through has a `waiting_since`.
 */
const longestWaitingFirst = byTime(({ waiting_since, last }) => waiting_since ?? last.created_at);

export const talksPage = (talks: readonly ListedTalk[], nonce: string) => {
  // `filter` makes a new array, so sorting leaves the caller's list untouched.
  const waiting = talks.filter(isWaiting).sort(longestWaitingFirst);
  // An empty group vanishes together with its heading.
  const group = (title: string, listed: readonly ListedTalk[]) =>
    listed.length ? html`<h2>${title} (${count.format(listed.length)})</h2><ul>${listed.map(talkItem)}</ul>` : '';
  // Leaving out the waiting ones matters for `open` alone, where it keeps a conversation from
  // appearing in two groups.
  const others = (status: Conversation['status']) =>
    talks.filter((talk) => talk.status === status && !isWaiting(talk)).sort((one, other) => newestFirst(other, one));
  return page(
    nonce,
    'محادثات الدعم',
    html`
      <p>هذه الصفحة بديل محلي عن مكتب الدعم: هنا تُقرأ أسئلة مستخدمي التطبيق ويُجاب عنها. الأطول انتظارًا أولًا.</p>
      <section id="talks" data-live>
        ${waiting.length ? group('بانتظار الرد', waiting) : html`<p>لا أسئلة بانتظار الرد.</p>`}
        ${group('أُجيب عنها', others('open'))}
        ${group('مؤجلة', others('snoozed'))}
        ${group('مغلقة', others('resolved'))}
      </section>
    `,
  );
};

/**
 * With a thumbnail the file's name becomes the alternative text; without one it is the link's
 * text.
 */
const fileLink = (file: AttachedFile) => html`
  <a class="file" href="${fileAddress(file)}" target="_blank">
    ${file.has_thumbnail ? html`<img src="${thumbnailAddress(file)}" alt="${file.name}" />` : file.name}
  </a>
`;

/**
 * Whatever is not from the contact stands on the answering side. A null `author_name`, as the
 * route stores for the assistant, shows the assistant's label instead.
 */
const messageItem = ({ id, author, author_name, text, created_at, files }: Message, name: string) => html`
  <li id="message-${id}" class="${author === 'contact' ? '' : 'answer'}">
    <header>
      <bdi>${author === 'contact' ? name : (author_name ?? 'المساعد الآلي')}</bdi>
      ${timeOf(created_at)}
    </header>
    ${text ? html`<p dir="auto">${text}</p>` : ''}
    ${files.map(fileLink)}
  </li>
`;

/**
 * `STATES` names the state a conversation is in, `CHANGES` the step that leads to it. Being
 * records over the status type, both fail to compile when a new status has no label.
 */
const STATES: Record<Conversation['status'], string> = { open: 'مفتوحة', snoozed: 'مؤجلة', resolved: 'مغلقة' };
const CHANGES: Record<Conversation['status'], string> = { open: 'إعادة الفتح', snoozed: 'تأجيل', resolved: 'إغلاق' };

type Content = {
  talk: Talk;
  messages: readonly Message[];
  /** The number of conversations that wait for an answer. */
  waiting: number;
  /** The name under which a person answered last. */
  lastName: string;
  nonce: string;
};

/**
 * The answer form stands outside the live parts, so a renewal does not wipe a half-written text.
 * It has no `action` and therefore posts to the page's own address. The state form is live,
 * because its buttons depend on the status: an open conversation offers snoozing and closing, but
 * not reopening. The pressed button carries the new status as its value.
 */
export const talkPage = ({ talk, messages, waiting, lastName, nonce }: Content) =>
  page(
    nonce,
    talk.name,
    html`
      <p>${originOf(talk)}</p>
      <nav id="others" data-live><a href="${OPERATOR_PATH}">كل المحادثات (بانتظار الرد: ${count.format(waiting)})</a></nav>
      <ul id="messages" data-live>${messages.map((message) => messageItem(message, talk.name))}</ul>
      <form id="answer" method="post" enctype="multipart/form-data">
        <label>الرد<textarea name="text" rows="5" dir="auto" maxlength="${MAX_MESSAGE_LENGTH}"></textarea></label>
        <fieldset>
          <label><input type="radio" name="author" value="agent" checked /> من شخص في الفريق</label>
          <label><input type="radio" name="author" value="ai_assistant" /> من المساعد الآلي</label>
        </fieldset>
        <label class="name">الاسم الذي يظهر<input name="name" value="${lastName}" maxlength="100" dir="auto" /></label>
        <label>ملفات<input type="file" name="file" multiple /></label>
        <p role="alert" id="fault"></p>
        <button>إرسال</button>
      </form>
      <form id="state" data-live method="post" action="${OPERATOR_PATH}/${talk.id}/status">
        <span>المحادثة ${STATES[talk.status]}</span>
        ${Object.entries(CHANGES).map(([status, label]) =>
          status === talk.status
            ? ''
            : html`<button id="state-${status}" name="status" value="${status}">${label}</button>`,
        )}
      </form>
    `,
  );
