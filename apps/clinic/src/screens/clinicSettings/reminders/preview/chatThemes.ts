/*
 * Holds the colours in which a message preview imitates a chat: a palette for the message area of
 * each channel, and a separate table for the header above it. All the tables are keyed by colour
 * scheme, so a new scheme has to be filled in everywhere before the code compiles. paletteFor
 * chooses the message palette, while the header colours are looked up by channel and then by
 * scheme.
 */
import type { ColorScheme } from '#/utils/colorMaths';

export type PreviewChannel = 'whatsapp' | 'sms';

export type ChatPalette = {
  canvas: string;
  bubble: string;
  text: string;
  timestamp: string;
  link: string;
  dayChip: string;
};

/* The colours of WhatsApp and of SMS applications, which don't follow the clinic's theme. */

export const WHATSAPP_THEME: Record<ColorScheme, ChatPalette> = {
  light: {
    canvas: '#ECE5DD',
    bubble: '#FFFFFF',
    text: '#111B21',
    timestamp: '#667781',
    link: '#027EB5',
    dayChip: '#FFFFFF',
  },
  dark: {
    canvas: '#0B141A',
    bubble: '#1F2C34',
    text: '#E9EDEF',
    timestamp: '#8696A0',
    link: '#53BDEB',
    dayChip: '#1F2C34',
  },
};

export const SMS_THEME: Record<ColorScheme, ChatPalette> = {
  light: {
    canvas: '#FFFFFF',
    bubble: '#E3E8EF',
    text: '#1F1F1F',
    timestamp: '#5F6368',
    link: '#0B57D0',
    dayChip: '#E8EAED',
  },
  dark: {
    canvas: '#1F1F1F',
    bubble: '#37393B',
    text: '#E3E3E3',
    timestamp: '#9AA0A6',
    link: '#A8C7FA',
    dayChip: '#37393B',
  },
};

export const CHAT_HEADER_THEME: Record<
  PreviewChannel,
  Record<ColorScheme, { background: string; text: string; subtext: string }>
> = {
  whatsapp: {
    light: { background: '#008069', text: '#FFFFFF', subtext: '#D7EFE8' },
    dark: { background: '#1F2C34', text: '#E9EDEF', subtext: '#8696A0' },
  },
  sms: {
    light: { background: '#F8FAFD', text: '#1F1F1F', subtext: '#5F6368' },
    dark: { background: '#1F1F1F', text: '#E3E3E3', subtext: '#9AA0A6' },
  },
};

/**
 * Whatever isn't SMS gets the WhatsApp palette. A third channel would therefore compile here
 * unnoticed, whereas CHAT_HEADER_THEME would demand an entry for it.
 */
export const paletteFor = (channel: PreviewChannel, scheme: ColorScheme): ChatPalette =>
  (channel === 'sms' ? SMS_THEME : WHATSAPP_THEME)[scheme];
