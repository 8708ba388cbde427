import { cx } from 'bolm-ui/cx';
import { Icon } from 'bolm-ui/icon';
import { Menu, MenuCheckItem, MenuSeparator } from 'bolm-ui/menu';
import { SearchField } from 'bolm-ui/search-field';
import { Tooltip } from 'bolm-ui/tooltip';
import { type KeyboardEvent, useMemo, useRef, useState } from 'react';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import { translate } from '@/lib/texts/translate';
import { withoutGuide } from '@/store/agents/agents';
import { AgentAvatar } from '@/ui/agent-avatar';
import { useAgentsIndex } from '@/ui/people';
import { mentionedSlugs, removeMention } from './mentions';

const SEARCH_FROM = 9;
const AVATARS_MAX = 2;

interface AgentPickerProps {
  channel: Channel;
  /** The whole text if it contains a mention, else an empty string. */
  marked: string;
  text: () => string;
  /** Receives the text with all chosen mentions when the menu closes, so that one undo reverts them. */
  onPick: (text: string) => void;
  /** Called after the menu has closed, to focus the text field. */
  onDone: () => void;
}

function pickedName(picked: readonly Agent[]): string {
  const [first] = picked;
  if (!first) return translate('d1.pickBest');
  if (picked.length <= AVATARS_MAX) return picked.map((agent) => agent.name).join(', ');
  return translate('d1.pickMore', { name: first.name, n: picked.length - 1 });
}

const without = (text: string, agents: readonly Agent[]) =>
  agents.reduce((rest, agent) => removeMention(rest, agent.slug), text);

/**
 * Focuses the search field once the menu has taken the focus for itself. Defined outside the component, since React
 * would call a new `ref` function on every render.
 */
const focusSoon = (input: HTMLInputElement | null) => {
  if (input) requestAnimationFrame(() => input.focus());
};

/** Chooses which agents of the channel answer, by writing their mentions at the start of the text. */
export function AgentPicker({ channel, marked, text, onPick, onDone }: AgentPickerProps) {
  const { byId } = useAgentsIndex();
  const agents = useMemo(() => {
    const members = channel.members.flatMap(({ type, id }) => (type === 'agent' ? (byId.get(id) ?? []) : []));
    return withoutGuide(members);
  }, [channel.members, byId]);
  const [open, setOpen] = useState(false);
  const [query, setQuery] = useState('');
  const [chosen, setChosen] = useState<string | null>(null);
  const wasOpen = useRef(false);
  const chose = useRef(false);
  if (agents.length === 0) return null;

  const picked = mentionedSlugs(chosen ?? marked).flatMap(
    (slug) => agents.find((agent) => agent.slug.toLowerCase() === slug) ?? [],
  );
  const names = picked.map((agent) => agent.name).join(', ') || translate('d1.pickBest');
  const wanted = query.trim().toLowerCase();
  const found = agents.filter(({ name, slug, job }) =>
    [name, slug, job ?? ''].some((words) => words.toLowerCase().includes(wanted)),
  );

  const now = () => chosen ?? text();
  const toggled = (agent: Agent) =>
    picked.includes(agent)
      ? removeMention(now(), agent.slug).trimStart()
      : `@${agent.slug} ${now().trimStart()}`;
  const change = (next: boolean, result = chosen) => {
    setOpen(next);
    setQuery('');
    setChosen(null);
    if (next) chose.current = false;
    if (next || result === null || chose.current) return;
    // Set before `onPick`, which focuses the text field: the menu then calls this function a second time.
    chose.current = true;
    if (result !== text()) onPick(result);
  };
  const onSearchKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Escape' || event.key === 'Tab') return;
    // Otherwise, the menu would use the typed letters for its own search.
    event.stopPropagation();
    if (event.key === 'ArrowDown') {
      event.preventDefault();
      const menu = event.currentTarget.closest('[role=menu]');
      menu?.querySelector<HTMLElement>('[role^=menuitem]')?.focus();
    }
    if (event.key === 'Enter' && found[0]) {
      event.preventDefault();
      change(false, toggled(found[0]));
    }
  };

  return (
    <>
      <Menu
        // The menu opens above the whole card, so it is anchored to a point there instead of the button.
        trigger={<span className="composer-picker-point" aria-hidden tabIndex={-1} />}
        side="top"
        align="start"
        className="composer-picker-menu"
        label={translate('d1.pickLabel')}
        open={open}
        onOpenChange={(next) => change(next)}
        takeFocus={onDone}
      >
        {agents.length >= SEARCH_FROM && (
          <SearchField
            ref={focusSoon}
            value={query}
            onChange={setQuery}
            placeholder={translate('d1.pickSearch')}
            onKeyDown={onSearchKey}
          />
        )}
        {!wanted && (
          <>
            <MenuCheckItem
              on={picked.length === 0}
              icon="sparkle"
              onSelect={() => setChosen(without(now(), picked).trimStart())}
            >
              {translate('d1.pickBest')}
            </MenuCheckItem>
            <MenuSeparator />
          </>
        )}
        {wanted && found.length === 0 && <p className="composer-picker-none">{translate('d1.pickNone')}</p>}
        {found.map((agent) => (
          <MenuCheckItem
            key={agent.id}
            on={picked.includes(agent)}
            lead={<AgentAvatar agentId={agent.id} size={24} still />}
            sub={agent.job}
            onSelect={() => setChosen(toggled(agent))}
          >
            {agent.name}
          </MenuCheckItem>
        ))}
      </Menu>
      <Tooltip label={picked.length > AVATARS_MAX ? names : ''}>
        <button
          type="button"
          className={cx('composer-picker', picked.length > 0 && 'composer-picker-set')}
          aria-haspopup="menu"
          aria-expanded={open}
          aria-label={`${translate('d1.pickLabel')}: ${names}`}
          // A click outside closes the menu, and a click on this button counts as one: it must not reopen the menu.
          onPointerDown={() => {
            wasOpen.current = open;
          }}
          onClick={() => {
            change(!wasOpen.current);
            if (wasOpen.current) onDone();
            wasOpen.current = false;
          }}
        >
          {picked.slice(0, AVATARS_MAX).map((agent) => (
            <AgentAvatar key={agent.id} agentId={agent.id} size={20} still />
          ))}
          <span>{pickedName(picked)}</span>
          <Icon name="chevronDown" size={14} />
        </button>
      </Tooltip>
    </>
  );
}
