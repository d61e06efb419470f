import { keepNumbersInOrder } from '@quorvelane/domain/arabic';
import { memo, type ReactNode, useMemo } from 'react';
import { ScrollView, Text as Span, View } from 'react-native';
import { Text } from '#/components/Text';
import { ANDROID_TEXT_CUT_OFF_WORKAROUND } from '#/device/textEnd';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { openLink } from './openLink';
import { type MarkdownPart, readMarkdown } from './readMarkdown';
import { withLineEndSuffix } from './withLineEndSuffix';

/** Colours of markdown: the user's own messages stand on the clinic's colour, all others on grey. */
const bubbleLooks = {
  mine: {
    ink: 'text-typography-0',
    link: 'text-typography-0',
    border: 'border-white/22',
    fill: 'bg-white/22',
  },
  theirs: {
    ink: 'text-typography-900',
    link: 'text-primary-600',
    border: 'border-outline-300',
    fill: 'bg-background-200',
  },
};

type BubbleVariant = keyof typeof bubbleLooks;

/** Deeper levels are drawn as they were written: nobody means them, and thousands would freeze the page. */
const MAX_DEPTH = 12;

type Pen = { look: (typeof bubbleLooks)[BubbleVariant]; numberFormatter: Intl.NumberFormat; depth: number };
type PartProps = { part: MarkdownPart; pen: Pen };

const deeper = (pen: Pen): Pen => ({ ...pen, depth: pen.depth + 1 });

const emphases = new Map([
  ['strong', 'font-semibold'],
  // Arabic has no slanted letters.
  ['em', 'font-medium'],
  ['del', 'line-through'],
]);

const drawWords = ({ tokens, text, raw }: MarkdownPart, pen: Pen): ReactNode =>
  tokens && pen.depth < MAX_DEPTH
    ? // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a message have no other name
      tokens.map((part, index) => <Words key={index} part={part} pen={deeper(pen)} />)
    : keepNumbersInOrder(text ?? raw);

/** Inline text, which inherits font, size and colour. */
function Words({ part, pen }: PartProps) {
  const { type, raw, text, href = '' } = part;
  switch (type) {
    case 'text':
    case 'escape':
      return drawWords(part, pen);
    case 'br':
      return '\n';
    case 'codespan':
      return <Span className={mergeClasses('rounded-xs font-mono text-sm', pen.look.fill)}>{text}</Span>;
    case 'link':
      return (
        <Link href={href} className={pen.look.link}>
          {drawWords(part, pen)}
        </Link>
      );
    // A picture is a link, never loaded by itself: its sender would learn who reads the message, and when.
    case 'image':
      return (
        <Link href={href} className={pen.look.link}>
          {text || href}
        </Link>
      );
    default:
      return emphases.has(type) ? <Span className={emphases.get(type)}>{drawWords(part, pen)}</Span> : raw;
  }
}

function Link({ href, className, children }: { href: string; className: string; children: ReactNode }) {
  const open = () => void openLink(href);
  // No `<a>` element: a middle click would open it without the question that `openLink` asks.
  const byKeyboard = { tabIndex: 0, onKeyDown: ({ key }: { key: string }) => key === 'Enter' && open() };
  return (
    <Span role="link" onPress={open} className={mergeClasses('underline', className)} {...byKeyboard}>
      {children}
    </Span>
  );
}

const Paragraph = ({ pen, className, children }: { pen: Pen; className?: string; children: ReactNode }) => (
  <Text selectable className={mergeClasses(pen.look.ink, className)}>
    {children}
  </Text>
);

const drawBlocks = (parts: readonly MarkdownPart[] = [], pen: Pen) =>
  // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a message have no other name
  parts.map((part, index) => <Block key={index} part={part} pen={pen} />);

function Block({ part, pen }: PartProps) {
  const { border, fill } = pen.look;
  if (pen.depth > MAX_DEPTH) return <Paragraph pen={pen}>{part.raw}</Paragraph>;
  switch (part.type) {
    case 'space':
    case 'checkbox':
      return null;
    case 'heading':
      return (
        <Paragraph pen={pen} className={part.depth === 1 ? 'font-semibold text-lg' : 'font-semibold'}>
          {drawWords(part, pen)}
        </Paragraph>
      );
    case 'hr':
      return <View className={mergeClasses('my-1 border-t', border)} />;
    case 'code':
      return (
        <View className={mergeClasses('rounded-lg p-2 [direction:ltr]', fill)}>
          <Paragraph pen={pen} className="text-left font-mono text-sm">
            {/* A fence that is never closed takes the words after it for the code's language. */}
            {part.text || part.raw}
          </Paragraph>
        </View>
      );
    case 'blockquote':
      return (
        <View className={mergeClasses('gap-2 border-s-2 ps-2', border)}>{drawBlocks(part.tokens, deeper(pen))}</View>
      );
    case 'list':
      return <List part={part} pen={pen} />;
    case 'table':
      return <Table part={part} pen={pen} />;
    default:
      return <Paragraph pen={pen}>{drawWords(part, pen)}</Paragraph>;
  }
}

function List({ part: { items = [], ordered, start }, pen }: PartProps) {
  // Digits have no direction of their own: the dot would stand before them.
  const markOf = (index: number) => (ordered ? `\u200f${pen.numberFormatter.format(Number(start) + index)}.` : '•');
  return (
    <View role="list" className="gap-0.5">
      {items.map(({ task, checked, tokens }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a message have no other name
        <View key={index} role="listitem" className="flex-row gap-1.5">
          <Text className={pen.look.ink}>{task ? (checked ? '☑' : '☐') : markOf(index)}</Text>
          <View className="shrink gap-0.5">{drawBlocks(tokens, deeper(pen))}</View>
        </View>
      ))}
    </View>
  );
}

/** A table scrolls where it is wider than the bubble. */
const Table = ({ part: { header = [], rows = [] }, pen }: PartProps) => (
  <ScrollView horizontal>
    <View className={mergeClasses('border-s border-t', pen.look.border)}>
      {[header, ...rows].map((cells, row) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a message have no other name
        <View key={row} className="flex-row">
          {cells.map((cell, column) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a message have no other name
            <View key={column} className={mergeClasses('w-28 border-e border-b px-2 py-1', pen.look.border)}>
              <Paragraph pen={pen} className={cell.header ? 'font-semibold text-sm' : 'text-sm'}>
                {drawWords({ type: 'text', raw: '', tokens: cell.tokens }, pen)}
              </Paragraph>
            </View>
          ))}
        </View>
      ))}
    </View>
  </ScrollView>
);

type Props = { markdown: string; variant: BubbleVariant };

/** A message's text, with its markdown. Anybody may have written it, so nothing in it is run or fetched. */
export const SupportMarkdown = memo(function SupportMarkdown({ markdown, variant }: Props) {
  const { numberFormatter } = useLocale();
  const parts = useMemo(() => readMarkdown(withLineEndSuffix(markdown, ANDROID_TEXT_CUT_OFF_WORKAROUND)), [markdown]);
  return <View className="gap-2">{drawBlocks(parts, { look: bubbleLooks[variant], numberFormatter, depth: 0 })}</View>;
});
