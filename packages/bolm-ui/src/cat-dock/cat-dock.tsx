import type { CSSProperties, ReactNode, Ref } from 'react';
import { cx } from '../cx';
import { Icon } from '../icon';
import './cat-dock.css';

interface CatDockChoice {
  id: string;
  label: string;
  sub: string | null;
  selected: boolean;
  avatar: ReactNode;
}

interface CatDockAction {
  label: string;
  onPress(): void;
}

export interface CatDockProps {
  state: 'idle' | 'listening' | 'thinking' | 'talking' | 'error';
  edge: 'left' | 'right';
  /** The pointer is over the dock, which then shows its hint. */
  hovered: boolean;
  /** Loudness of the person's voice, from 0 to 1. */
  level: number;
  label: string;
  hint: string;
  to: string;
  /** Shown instead of the hint. */
  text?: string;
  actions?: readonly CatDockAction[];
  /** A button that dismisses the text. */
  close?: CatDockAction;
  avatar(size: number): ReactNode;
  /** The choice of whom to talk to, shown next to the cat. */
  list?: { title: string; choices: readonly CatDockChoice[]; onPick(id: string): void };
  ref?: Ref<HTMLDivElement>;
}

const AVATAR = 44;
const BARS = [0.5, 0.85, 1, 0.7, 0.45];

/** A mascot in a tab at the screen's edge. The tab opens while there is text to show. */
export function CatDock(props: CatDockProps) {
  const { state, edge, hovered, label, list, avatar, ref } = props;
  const isOpen = !list && (hovered || state !== 'idle');
  return (
    <div ref={ref} className={cx('bw-catdock', edge, state)}>
      {list && <ChoiceList {...list} />}
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset is for forms. */}
      <div className={cx('bw-catdock-tab', isOpen && 'open')} role="group" aria-label={label}>
        {isOpen && <Words {...props} />}
        <span className="bw-catdock-cat">{avatar(AVATAR)}</span>
      </div>
    </div>
  );
}

const Words = ({ state, level, hint, to, text, actions, close }: CatDockProps) => (
  <div className="bw-catdock-words" aria-live={state === 'error' ? 'assertive' : 'off'}>
    <div className="bw-catdock-text">
      <span>{text ?? hint}</span>
    </div>
    <div className="bw-catdock-foot">
      {!close && <span className="bw-catdock-to">{to}</span>}
      {state === 'listening' && (
        <span className="bw-catdock-wave" style={{ '--level': level } as CSSProperties} aria-hidden="true">
          {BARS.map((weight) => (
            <i key={weight} style={{ '--weight': weight } as CSSProperties} />
          ))}
        </span>
      )}
      {actions?.map(({ label, onPress }, i) => (
        <button
          key={label}
          type="button"
          className={cx('bw-catdock-action', i < actions.length - 1 && 'quiet')}
          onClick={onPress}
        >
          {label}
        </button>
      ))}
      {close && (
        <button
          type="button"
          className="bw-catdock-action quiet close"
          aria-label={close.label}
          onClick={close.onPress}
        >
          <Icon name="x" size={14} />
        </button>
      )}
    </div>
  </div>
);

const ChoiceList = ({ title, choices, onPick }: NonNullable<CatDockProps['list']>) => (
  // biome-ignore lint/a11y/useSemanticElements: a fieldset has its own layout rules.
  <div className="bw-catdock-list" role="group" aria-label={title}>
    <b className="bw-catdock-title">{title}</b>
    <div className="bw-catdock-rows">
      {choices.map(({ id, label, sub, selected, avatar }) => (
        <button
          key={id}
          type="button"
          className="bw-catdock-row"
          aria-pressed={selected}
          onClick={() => onPick(id)}
        >
          {avatar}
          <span className="bw-catdock-name">
            <b>{label}</b>
            {sub && <small>{sub}</small>}
          </span>
          {selected && <Icon name="check" size={14} />}
        </button>
      ))}
    </div>
  </div>
);

/** Returns the areas that take clicks: the tab at its current width, and the list. */
export function catDockAreas(dock: HTMLElement): { x: number; y: number; w: number; h: number }[] {
  return [...dock.querySelectorAll('.bw-catdock-tab, .bw-catdock-list')].map((part) => {
    const { left, top, right, bottom } = part.getBoundingClientRect();
    const [x, y] = [Math.floor(left), Math.floor(top)];
    return { x, y, w: Math.ceil(right) - x, h: Math.ceil(bottom) - y };
  });
}
