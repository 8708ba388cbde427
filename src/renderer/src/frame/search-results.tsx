/*
 * Turns a query and the app's data into groups of search results, each with a row, a `run` action
 * and a `preview` that is built on demand. `buildSearchResults` is the entry point: it filters
 * channels, agents and actions itself, and with a query adds groups from the neighbouring search
 * modules and from the settings. Most data arrives as arguments. The settings sections and MCP
 * servers are read from the store instead, so the `state` argument doesn't cover them.
 */
import { Icon } from 'bolm-ui/icon';
import type { IconName } from 'bolm-ui/icon-names';
import type { Agent } from '@/lib/records/agents';
import type { Channel } from '@/lib/records/messages';
import type { TextKey } from '@/lib/texts/catalog';
import { translate } from '@/lib/texts/translate';
import { settingsGroupLabel, shownSections } from '@/settings/sections';
import { pendingGuideAgent, withoutGuide } from '@/store/agents/agents';
import { openChannel, openDmWithAgent } from '@/store/conversations/channels';
import { MAIN_VIEW_IDS, MAIN_VIEWS } from '@/store/main-views';
import { openAgentColumn, openAreaPanel, openMainView } from '@/store/panels';
import { getState } from '@/store/state';
import type { AppState } from '@/store/types';
import { AgentAvatar } from '@/ui/agent-avatar';
import { isAgentPairDm } from '@/ui/people';
import { shortcutLabel } from '@/ui/platform';
import { openModulesTab, openSettings } from '@/ui/window-events';
import { HighlightedText } from './highlighted-text';
import type { SearchResult, SearchResults } from './search-groups';
import { lastMessageText, searchMessages, searchThreads } from './search-messages';
import type { SearchNames } from './search-names';
import { cardResults, fileResults, memoryResults } from './search-service';
import { matchesAllWords, snippetAround } from './search-text';
import type { ServiceHits } from './use-service-hits';

/**
 * Actions that the store functions used here don't cover, so the caller supplies them.
 */
export interface PaletteActions {
  onNewChannel: () => void;
  onNewAgent: () => void;
  onSettings: () => void;
}

/**
 * Limited to the fields that are read here, so that a caller can pass just these instead of the
 * whole state.
 */
type SearchedState = Pick<
  AppState,
  'channels' | 'agents' | 'lists' | 'threads' | 'threadList' | 'moduleNames'
>;

/**
 * A text filter with the query already bound. Missing fields can be passed as they are and count
 * as empty text.
 */
type Matches = (...fields: (string | null | undefined)[]) => boolean;

/**
 * Serves both channels and the conversations that `isAgentPairDm` accepts. The latter show their
 * place instead of the channel name, and the same text is what `buildSearchResults` matches for
 * them.
 */
function channelResult(
  channel: Channel,
  query: string,
  state: SearchedState,
  names: SearchNames,
): SearchResult {
  const talk = isAgentPairDm(channel);
  const place = names.place(channel);
  const kind = translate(talk ? 'nav.agentTalk' : 'pal.channel');
  const icon = talk ? 'users' : 'hash';
  // The prefix keeps records of different kinds with the same id apart: channel 7 becomes `c-7`
  // and agent 7 becomes `a-7`. The rows use this id as their key.
  return {
    id: `${talk ? 'p' : 'c'}-${channel.id}`,
    group: 'jump',
    lead: <Icon name={icon} size={16} />,
    title: talk ? place : channel.name,
    sub: channel.topic ? snippetAround(channel.topic, query, 80) : undefined,
    end: kind,
    run: () => openChannel(channel.id),
    // The last message is looked up only when the preview is called, and in the `state` that the
    // results were built with, not in the current store.
    preview: () => ({
      icon,
      kind,
      title: <HighlightedText text={talk ? place : channel.name} query={query} />,
      body: (
        <>
          {channel.topic && (
            <p>
              <HighlightedText text={channel.topic} query={query} />
            </p>
          )}
          <p className="pal-note">{translate('ars.members', { n: channel.members.length })}</p>
          <p className="pal-note">{lastMessageText(state.lists[channel.id], names)}</p>
        </>
      ),
      open: translate('ars.open'),
    }),
  };
}

/**
 * An agent without a job has no second line in its row and no body in its preview.
 */
function agentResult({ id, name, job }: Agent, query: string): SearchResult {
  return {
    id: `a-${id}`,
    group: 'agents',
    lead: <AgentAvatar agentId={id} size={20} still />,
    title: name,
    sub: job ?? undefined,
    end: query ? translate('ars.agent') : undefined,
    // The outcome is dropped, so nothing here waits for the conversation or reacts to a failure.
    run: () => void openDmWithAgent(id),
    preview: () => ({
      icon: 'sparkle',
      kind: translate('ars.agent'),
      title: (
        <span className="pal-who">
          <AgentAvatar agentId={id} size={24} />
          <HighlightedText text={name} query={query} />
        </span>
      ),
      body: job && (
        <p>
          <HighlightedText text={job} query={query} />
        </p>
      ),
      open: translate('ars.writeAgent'),
      second: { label: translate('ars.profile'), run: () => openAgentColumn(id) },
    }),
  };
}

/**
 * Returns every action, whatever the query is. The caller filters them by `title`, so the titles
 * must already be translated here.
 */
function actionResults({ onNewChannel, onNewAgent, onSettings }: PaletteActions): SearchResult[] {
  // Each main view becomes an action. The spread supplies its icon and label, and `open` follows
  // it so that no property of the view can replace it.
  const areas = MAIN_VIEW_IDS.map((id) => ({
    key: id,
    ...MAIN_VIEWS[id],
    open: () => openMainView(id),
  }));
  const actions: { key: string; icon: IconName; label: TextKey; open: () => void; end?: string }[] = [
    ...areas,
    { key: 'newChannel', icon: 'plus', label: 'nav.newChannel', open: onNewChannel },
    { key: 'newAgent', icon: 'plus', label: 'nav.newAgent', open: onNewAgent },
    { key: 'settings', icon: 'settings', label: 'nav.settings', open: onSettings, end: shortcutLabel('⌘,') },
  ];
  return actions.map(({ key, icon, label, open, end }) => ({
    id: `x-${key}`,
    group: 'actions',
    lead: <Icon name={icon} size={16} />,
    title: translate(label),
    end,
    run: open,
    preview: () => ({
      icon,
      kind: translate('pal.actions'),
      title: translate(label),
      open: translate('ars.open'),
    }),
  }));
}

/**
 * A section is also found by its `words`, which aren't displayed, so a hit may have nothing to
 * highlight in its title. An empty query yields no sections.
 */
function settingsResults(query: string): SearchResult[] {
  const state = getState();
  return shownSections(state).flatMap(({ id, label, icon, group, words }) => {
    const title = translate(label);
    if (!matchesAllWords(query, title, words)) return [];
    const groupName = settingsGroupLabel(group, state);
    return {
      id: `s-${id}`,
      group: 'settings',
      lead: <Icon name={icon} size={16} />,
      title,
      sub: groupName,
      end: translate('ars.setting'),
      run: () => openSettings(id),
      preview: () => ({
        icon,
        kind: translate('ars.settingsK', { group: groupName }),
        title: <HighlightedText text={title} query={query} />,
        open: translate('ars.open'),
      }),
    };
  });
}

/** Opens the module's details. MCP servers have their own tab. */
function openModule(name: string): void {
  // Looked up on opening, not while searching, so the current server list counts. As long as there
  // is no list, the module is treated as an ordinary one.
  const server = getState().mcpServers?.find((each) => each.module_name === name);
  openModulesTab(server ? 'mcp' : 'org');
  // A server's panel is addressed by the server's id, not by the module name: a server with id 4
  // opens `mcp:4`.
  openAreaPanel('modules', server ? `mcp:${server.id}` : name);
}

/**
 * Returns one fixed entry for the tab itself, or an empty list that the caller can spread. The
 * English words work in any language, and parts of words suffice: `serv tool` finds it too.
 */
function mcpResults(query: string): SearchResult[] {
  const title = translate('arm.tabMcp');
  if (!matchesAllWords(query, title, 'mcp server tools')) return [];
  const group = settingsGroupLabel('org', getState());
  return [
    {
      id: 's-mod-mcp',
      group: 'settings',
      lead: <Icon name="link" size={16} />,
      title,
      sub: group,
      end: translate('ars.setting'),
      run: () => openModulesTab('mcp'),
      preview: () => ({
        icon: 'link',
        kind: translate('ars.settingsK', { group }),
        title: <HighlightedText text={title} query={query} />,
        open: translate('ars.open'),
      }),
    },
  ];
}

/** Finds modules, including those of MCP servers, by their name or id. */
function moduleResults(query: string, names: SearchedState['moduleNames']): SearchResult[] {
  // The keys are the ids and the values the displayed names. A hit on the id alone shows a name
  // without highlights.
  return Object.entries(names)
    .filter(([id, name]) => matchesAllWords(query, name, id))
    .map(([id, name]) => {
      const kind = translate('ars.module', { name });
      return {
        id: `s-mod-${id}`,
        group: 'settings',
        lead: <Icon name="plug" size={16} />,
        title: name,
        sub: kind,
        end: translate('ars.setting'),
        // Passes the id, because `openModule` compares it with the `module_name` of the servers.
        run: () => openModule(id),
        preview: () => ({
          icon: 'plug',
          kind,
          title: <HighlightedText text={name} query={query} />,
          open: translate('ars.open'),
        }),
      };
    });
}

/** Returns everything that contains all words of the query, or without a query all channels, agents and actions. */
export function buildSearchResults(
  query: string,
  state: SearchedState,
  names: SearchNames,
  actions: PaletteActions,
  hits: Pick<ServiceHits, 'cards' | 'files' | 'memories'>,
): SearchResults {
  // The empty query needs its own check, because `matchesAllWords` rejects it. A query of spaces
  // alone isn't empty here and matches nothing.
  const matches: Matches = (...fields) => query === '' || matchesAllWords(query, ...fields);
  const { channels, agents, lists, threads, threadList } = state;
  // The words may be spread over both fields: `design plan` finds a channel named `design` whose
  // topic mentions a plan.
  const rooms = channels.filter(({ kind, name, topic }) => kind === 'channel' && matches(name, topic));
  const talks = channels.filter((channel) => isAgentPairDm(channel) && matches(names.place(channel)));
  const guide = pendingGuideAgent(agents);
  // The pending guide goes first and is taken out of the rest, so that it isn't listed twice.
  const listed = [...(guide ? [guide] : []), ...withoutGuide(agents)];
  const results: SearchResults = {
    jump: [...rooms, ...talks].map((channel) => channelResult(channel, query, state, names)),
    agents: listed
      .filter(({ name, slug, job }) => matches(name, slug, job))
      .map((agent) => agentResult(agent, query)),
    actions: actionResults(actions).filter(({ title }) => matches(title)),
  };
  // The remaining groups are left out entirely without a query, not returned as empty lists.
  if (query === '') return results;
  // Built from all agents, not from the filtered ones, because cards and memories can refer to
  // agents that don't match the query.
  const agentsById = new Map(agents.map((agent) => [agent.id, agent]));
  const byId = new Map(channels.map((channel) => [channel.id, channel]));
  // The service hits may still belong to an earlier query. Cards and memories are matched again in
  // their functions, but `fileResults` doesn't filter, so files count only if their `q` equals the
  // current query.
  return {
    ...results,
    messages: searchMessages(query, byId, [lists, threads], names),
    threads: searchThreads(query, threadList.items, byId, names),
    cards: cardResults(query, hits.cards ?? [], agentsById, byId, names),
    files: hits.files.q === query ? fileResults(query, hits.files.items, byId, names) : [],
    memory: memoryResults(query, hits.memories ?? [], agentsById),
    settings: [...settingsResults(query), ...mcpResults(query), ...moduleResults(query, state.moduleNames)],
  };
}
