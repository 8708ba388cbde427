import { type ClipboardEvent, type ReactNode, useState } from 'react';
import type { ChartData } from '../chart/data';
import { Checkbox } from '../checkbox';
import { ConsentButton } from '../consent-button';
import { Select } from '../select';
import { TextArea, TextField } from '../text-field';
import { ImageTiles } from './image-tiles';
import { MessageCard } from './message-card';
import { LongText } from './text-limit';
import type { Tile, TileAction, TileImage, TileInput } from './tile';

export type TileValues = Record<string, string | boolean>;

interface TileLabels {
  done: string;
  declined: string;
  expired: string;
  openImage: string;
  required: string;
}

export const tileLabels: Record<'de' | 'en', TileLabels> = {
  de: {
    done: 'Erledigt',
    declined: 'Abgelehnt',
    expired: 'Abgelaufen',
    openImage: 'Bild öffnen',
    required: 'Das fehlt noch.',
  },
  en: {
    done: 'Done',
    declined: 'Declined',
    expired: 'Expired',
    openImage: 'Open image',
    required: 'This is missing.',
  },
};

export interface TileCardProps {
  tile: Tile;
  labels: TileLabels;
  art?: ReactNode;
  /** Returns a picture's URL. Without one, the picture is left out. */
  imageUrl: (image: TileImage, size: 'thumb' | 'full') => string | null | undefined;
  renderChart: (data: ChartData) => ReactNode;
  /** Must not reject: the new state of the tile shows the result. */
  onAction: (action: TileAction, inputs: TileValues, requestId: string) => Promise<unknown>;
  onLink: (url: string) => void;
  /** Returns the host of a button's URL if its label names a different one. */
  hiddenHost?: (label: string, url: string) => string | null;
  onImage: (image: TileImage, index: number, images: readonly TileImage[]) => void;
  /** The person's changes to the fields and their setter, for a parent that keeps them after the card is gone. */
  written?: readonly [edits: TileValues, write: (edits: TileValues) => void];
  /** Shown at the end of the card, such as an error. */
  children?: ReactNode;
  className?: string;
}

/** A number field would cut off a longer number. It is shown as text instead, which wraps. */
const LONGEST_NUMBER = 20;

const typeOf = ({ type, value }: TileInput): TileInput['type'] =>
  type === 'number' && String(value).length > LONGEST_NUMBER ? 'text' : type;

/** Removes the invisible characters that can show "0099" as "9900". */
const withoutDirectionMarks = (text: string): string => text.replace(/\p{Bidi_Control}/gu, '');

/** Returns what the field shows for this value. Nothing else may be sent. */
function shownValue(input: TileInput, value: string | boolean): string | boolean {
  const type = typeOf(input);
  const text = String(value);
  if (type === 'checkbox') return text === 'true';
  if (type === 'select') return input.options.some((option) => option.value === text) ? text : '';
  if (type === 'text' || type === 'textarea') return withoutDirectionMarks(text);
  // The browser leaves a field empty if its date or number is invalid.
  return Object.assign(document.createElement('input'), { type, value: text }).value;
}

interface InputProps {
  input: TileInput;
  value: string | boolean;
  error?: string;
  disabled: boolean;
  onChange: (value: string | boolean) => void;
}

function Input({ input, value, error, disabled, onChange }: InputProps) {
  const { label, options } = input;
  const type = typeOf(input);
  if (type === 'checkbox')
    return (
      <Checkbox
        checked={value === true}
        onChange={onChange}
        disabled={disabled}
        sub={
          error && (
            <span className="bw-hint" data-tone="error">
              {error}
            </span>
          )
        }
      >
        {label}
      </Checkbox>
    );
  const field = { label, error, disabled, value: String(value) };
  if (type === 'select') return <Select {...field} onChange={onChange} options={options} />;
  const onPaste = (event: ClipboardEvent) => {
    const copied = event.clipboardData.getData('text');
    const lines = copied.split(/[\r\n]+/).filter(Boolean);
    const shown = withoutDirectionMarks(type === 'text' ? lines.join(' ') : copied);
    if (shown === copied) return;
    event.preventDefault();
    // Unlike a new value, this keeps the cursor's place and can be undone.
    document.execCommand('insertText', false, shown);
  };
  if (type === 'textarea')
    return <TextArea {...field} onPaste={onPaste} onChange={(event) => onChange(event.target.value)} />;
  if (type === 'text') {
    // Unlike a text field, a text area shows a long text in full.
    return (
      <TextArea
        {...field}
        rows={1}
        onKeyDown={(event) => {
          if (event.key === 'Enter') event.preventDefault();
        }}
        onPaste={onPaste}
        onChange={(event) => onChange(event.target.value)}
      />
    );
  }
  return <TextField {...field} type={type} onChange={(event) => onChange(event.target.value)} />;
}

const TONES = { done: 'ok', declined: undefined, expired: 'warn' } as const;

/** An agent's message that the person acts on, with text, pictures, charts, fields and buttons. */
export function TileCard(props: TileCardProps) {
  const { tile, labels, art, imageUrl, renderChart, onAction, onLink, hiddenHost, onImage } = props;
  const { children, className } = props;
  const ownState = useState<TileValues>({});
  const [edits, setEdits] = props.written ?? ownState;
  const [missing, setMissing] = useState<ReadonlySet<string>>(new Set());
  const [busy, setBusy] = useState<string | null>(null);
  const open = tile.state === 'open';
  const about = JSON.stringify(tile);
  const currentValue = (input: TileInput) => shownValue(input, edits[input.id] ?? input.value);
  // If the tile expires or is decided elsewhere while the person is writing, they keep their text.
  const isKept = ({ id, type, value }: TileInput) =>
    busy === null && type !== 'checkbox' && type !== 'select' && Boolean(edits[id]) && edits[id] !== value;
  const known = (['done', 'declined', 'expired'] as const).find((state) => state === tile.state);

  const act = async (action: TileAction) => {
    if (action.url) return onLink(action.url);
    const values = Object.fromEntries(tile.inputs.map((input) => [input.id, currentValue(input)]));
    // Only the primary action needs the required fields, declining doesn't.
    const gaps = tile.inputs.filter((input) => input.required && !values[input.id]);
    if (action.style === 'primary' && gaps.length) return setMissing(new Set(gaps.map((input) => input.id)));
    setMissing(new Set());
    setBusy(action.id);
    try {
      await onAction(action, values, crypto.randomUUID());
    } finally {
      setBusy(null);
    }
  };

  const images = tile.images.flatMap((image) => {
    const src = imageUrl(image, 'thumb');
    return src ? [{ id: `${image.id} ${src}`, src, alt: image.alt || tile.title, image }] : [];
  });
  return (
    <MessageCard
      className={className}
      art={art}
      title={tile.title}
      status={known && (tile.result || labels[known])}
      statusTone={known && TONES[known]}
      state={tile.state}
      emphasis={open ? undefined : 'quiet'}
      actions={
        open &&
        tile.actions.length > 0 &&
        tile.actions.map((action) => {
          const hidden = action.url && hiddenHost?.(action.label, action.url);
          return (
            <ConsentButton
              key={action.id}
              about={about}
              variant={action.style}
              iconEnd={action.url ? 'external' : undefined}
              loading={busy === action.id}
              disabled={busy !== null}
              onClick={() => void act(action)}
            >
              <span>
                {action.label}
                {hidden && <bdi> ({hidden})</bdi>}
              </span>
            </ConsentButton>
          );
        })
      }
    >
      <div className="bw-tile-body">
        {tile.text && (
          <p>
            <LongText text={tile.text} />
          </p>
        )}
        {images.length > 0 && (
          <ImageTiles
            items={images}
            openLabel={labels.openImage}
            onOpen={(i) => {
              const image = images[i]?.image;
              if (image) onImage(image, tile.images.indexOf(image), tile.images);
            }}
          />
        )}
        {tile.charts.map((data, i) => (
          <div key={i}>{renderChart(data)}</div>
        ))}
        {tile.inputs
          .filter((input) => open || isKept(input))
          .map((input) => (
            <Input
              key={input.id}
              input={input}
              value={currentValue(input)}
              error={missing.has(input.id) && !currentValue(input) ? labels.required : undefined}
              disabled={busy !== null}
              onChange={(value) => setEdits({ ...edits, [input.id]: value })}
            />
          ))}
        {children}
      </div>
    </MessageCard>
  );
}
