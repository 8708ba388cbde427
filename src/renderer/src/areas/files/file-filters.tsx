/*
 * Builds the two filter chips above the files, one for the author and one for the place. Both hand
 * their choices to `ChoiceChip`, which joins a chip to a picker that opens at it. The chosen value
 * belongs to the caller: it comes in as `value`, and picking or clearing only calls `onChange`.
 * The string `all` stands for no filter.
 */
import { Icon } from 'bolm-ui/icon';
import { type MouseEvent, useState } from 'react';
import { translate } from '@/lib/texts/translate';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { FilterChip } from '@/ui/area/filter-chip';
import { useKnownAgents } from '@/ui/known-agents';
import { type ChoiceGroup, FilterPicker } from './filter-picker';
import { placeName } from './place-name';

interface FilterProps {
  value: string;
  onChange: (value: string) => void;
}

interface ChoiceChipProps extends FilterProps {
  label: string;
  /**
   * The text for the current value. It is ignored while the value is `all`, so callers may pass
   * anything then.
   */
  shown: string;
  width: number;
  groups: ChoiceGroup[];
}

function ChoiceChip({ label, shown, width, groups, value, onChange }: ChoiceChipProps) {
  // Holds the clicked element, which serves both as the open state and as the place for the
  // picker. A second click on the chip sets it to null and closes the picker.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const on = value !== 'all';
  return (
    <>
      <FilterChip
        label={label}
        value={on ? shown : undefined}
        on={on}
        expanded={anchor !== null}
        onClear={() => onChange('all')}
        onClick={(event: MouseEvent<HTMLElement>) => setAnchor(anchor ? null : event.currentTarget)}
      />
      {anchor && (
        <FilterPicker
          anchor={anchor}
          label={label}
          width={width}
          groups={groups}
          value={value}
          onPick={onChange}
          onClose={() => setAnchor(null)}
        />
      )}
    </>
  );
}

export function AuthorFilter({ value, onChange }: FilterProps) {
  const agents = useKnownAgents().byId;
  const you = translate('files.you');
  // For an id that isn't among the known agents, the chip shows a question mark but stays on, so
  // the filter can still be cleared.
  return (
    <ChoiceChip
      label={translate('files.author')}
      shown={value === 'me' ? you : (agents.get(value)?.name ?? '?')}
      width={260}
      value={value}
      onChange={onChange}
      groups={[
        { choices: [{ value: 'all', label: translate('files.authorAll') }] },
        {
          choices: [
            { value: 'me', label: you, lead: <Icon name="user" size={18} /> },
            ...[...agents.values()].map(({ id, name }) => ({
              value: id,
              label: name,
              lead: <AgentAvatar agentId={id} size={18} still />,
            })),
          ],
        },
      ]}
    />
  );
}

export function PlaceFilter({ value, onChange }: FilterProps) {
  const channels = useStore((state) => state.channels);
  const agents = useKnownAgents().byId;
  // Channels have their own names, but a direct message gets its name from `placeName`, which
  // needs the agents for it. Channels of any other kind are left out of both groups.
  const choicesOf = (kind: 'channel' | 'dm') =>
    channels
      .filter((channel) => channel.kind === kind)
      .map((channel) => ({
        value: channel.id,
        label: kind === 'channel' ? channel.name : placeName(channel, agents),
        lead: <Icon name={kind === 'channel' ? 'hash' : 'user'} />,
      }));
  return (
    <ChoiceChip
      label={translate('files.place')}
      shown={placeName(
        channels.find(({ id }) => id === value),
        agents,
      )}
      width={280}
      value={value}
      onChange={onChange}
      groups={[
        { choices: [{ value: 'all', label: translate('files.placeAll') }] },
        { title: translate('arf.channels'), choices: choicesOf('channel') },
        { title: translate('arf.dms'), choices: choicesOf('dm') },
      ]}
    />
  );
}
