/*
 * Connects bolm-ui's views of runs with the app: they get names, avatars, icons, formatted text
 * and a way to open messages from here and need no access to the store. The caller passes in the
 * traces and the time.
 */
import type { RunTraces } from 'bolm-ui/runs/trace';
import type { TraceRenderContext } from 'bolm-ui/runs/trace-context';
import { useMemo } from 'react';
import { currentLang } from '@/lib/texts/translate';
import { Markdown } from '@/rich-text/markdown';
import { openAgentColumn } from '@/store/panels';
import { useStore } from '@/store/state';
import { AgentAvatar } from '@/ui/agent-avatar';
import { ModuleIcon } from '@/ui/module-icon';
import { useAgentsIndex, useHumansIndex } from '@/ui/people';
import { showMessage } from '@/ui/show-message';
import { errorBoxLabels } from '@/ui/tool-labels';

/** Returns the names, icons and functions that bolm-ui's views of runs need. */
export function useTraceRenderContext(runs: RunTraces, now: number): TraceRenderContext {
  const { byId, bySlug } = useAgentsIndex();
  const { byHandle, myHandle } = useHumansIndex();
  const moduleIcons = useStore((state) => state.moduleIcons);
  const lang = currentLang();
  // Keeps the same object until an input changes, so that readers of the context don't render
  // needlessly. While the clock ticks, `now` makes a new one each second. `lang` is listed so that
  // the error labels follow a change of language.
  return useMemo(
    () => ({
      now,
      runs,
      // An agent that isn't in the index gets "…" as its name.
      nameOf: (id) => byId.get(id)?.name ?? '…',
      avatar: (id, mood, size) => <AgentAvatar agentId={id} mood={mood} size={size} />,
      moduleIcon: (name, size) =>
        name.startsWith('mcp:') ? (
          <ModuleIcon name={name} size={size} mcpLetter={false} />
        ) : (
          <ModuleIcon name={name} size={size} fallback={null} />
        ),
      moduleCategory: (name) => moduleIcons[name]?.category ?? null,
      renderText: (text, kind) => (
        <Markdown
          text={text}
          className={kind === 'thought' ? 'md-thought' : 'md-step'}
          agentsBySlug={bySlug}
          humansByHandle={byHandle}
          myHandle={myHandle}
          onMention={(agent) => openAgentColumn(agent.id)}
        />
      ),
      errorLabels: errorBoxLabels(),
      lang,
      // Looks for the row at the time of the click, because the message may not be on the page and
      // the result is then null.
      onOpenMessage: (id) => showMessage(document.getElementById(`msg-${id}`)),
    }),
    [now, runs, byId, bySlug, byHandle, myHandle, moduleIcons, lang],
  );
}
