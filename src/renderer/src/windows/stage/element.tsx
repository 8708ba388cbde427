/*
 * Renders one item of the stage according to its element's kind. Highlights are drawn on their
 * own, while callouts, questions and cards fill a `Bubble`. Answers, dismissals and drags go back
 * through the callbacks in the props.
 */
import type { StageSurroundings } from '@shared/ipc/kinds/stage';
import { ConsentButton } from 'bolm-ui/consent-button';
import { type OverlayLang, overlayText } from '../i18n-overlay';
import { Blocks } from './blocks';
import { Bubble, TextWithBold } from './bubble';
import type { AskElement, CalloutElement, CardElement } from './elements';
import { Highlight } from './highlight';
import type { StageItem } from './stage';
import type { Drag } from './use-drag';

interface ElementProps {
  item: StageItem;
  around: StageSurroundings;
  lang: OverlayLang;
  now: number;
  /** Whether the element is hidden for a moment. */
  aside: boolean;
  /**
   * Gets the id of the chosen action, not that of the question.
   */
  answer(id: string): void;
  dismiss(): void;
  drag: Drag;
}

/**
 * `el` is passed again beside `item`, because checking `el.kind` narrows only the variable, and
 * each component needs its exact type.
 */
export function Element(props: ElementProps) {
  const { el } = props.item;
  if (el.kind === 'highlight') return <Highlight el={el} agent={props.item.agent} around={props.around} />;
  if (el.kind === 'callout') return <Callout {...props} el={el} />;
  return el.kind === 'ask' ? <Question {...props} el={el} /> : <Card {...props} el={el} />;
}

/**
 * Has no close button, so the person can move a callout but not dismiss it here.
 */
const Callout = ({ el, item, drag }: ElementProps & { el: CalloutElement }) => (
  <Bubble kind="callout" agent={item.agent} tone={el.tone} drag={drag}>
    <p className="os-text">
      <TextWithBold text={el.text} />
    </p>
  </Bubble>
);

/**
 * `chosen` is null until there is an answer. After that, the remaining time disappears, all
 * buttons are disabled and the chosen one gets a check mark.
 */
function Question({ el, item, lang, now, aside, answer, dismiss, drag }: ElementProps & { el: AskElement }) {
  const { agent, chosen, seq } = item;
  const time = clock((el.expiresAt ?? now) - now);
  return (
    <Bubble
      kind="ask"
      agent={agent}
      heading={overlayText(lang, 'onscreen.asks', { name: agent.name })}
      time={chosen === null ? overlayText(lang, 'onscreen.remaining', { time }) : undefined}
      close={{ label: overlayText(lang, 'onscreen.dismiss'), press: dismiss }}
      drag={drag}
    >
      <p className="os-text">
        <TextWithBold text={el.text} />
      </p>
      <div className="os-actions">
        {el.actions.map(({ id, label, style }) => (
          <ConsentButton
            key={id}
            size="sm"
            // After it was hidden, the question counts as new, so the button ignores clicks for a moment.
            about={`${seq} ${aside}`}
            variant={style}
            icon={chosen === id ? 'check' : undefined}
            disabled={chosen !== null}
            data-chosen={chosen === id || undefined}
            data-screen-hit
            onClick={() => answer(id)}
          >
            {label}
          </ConsentButton>
        ))}
      </div>
    </Bubble>
  );
}

/** Formats a time in minutes and seconds, rounded up. */
function clock(ms: number): string {
  // With 400 ms left this gives 0:01, and 59,200 ms gives 1:00, so 0:00 appears only once the time
  // is up. Negative times also give 0:00.
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/**
 * Each part is left out when empty. `readElement` rejects cards with neither title nor body, so at
 * least one of them is shown.
 */
const Card = ({ el, item, lang, dismiss, drag }: ElementProps & { el: CardElement }) => (
  <Bubble
    kind="card"
    agent={item.agent}
    close={{ label: overlayText(lang, 'onscreen.dismiss'), press: dismiss }}
    drag={drag}
  >
    {el.title && <h2 className="os-title">{el.title}</h2>}
    {el.subtitle && <p className="os-subtitle">{el.subtitle}</p>}
    {el.body.length > 0 && <Blocks blocks={el.body} />}
  </Bubble>
);
