import { lazyView } from '@/ui/lazy-view';
import { useTemplateGalleryOpen } from './gallery-open';
import { usePendingTemplate } from './pending-template';

const AgentGallery = lazyView(async () => (await import('./agent-gallery')).AgentGallery);
const AgentInstall = lazyView(async () => (await import('./agent-install')).AgentInstall);

/** Shows the gallery of agent templates, and the dialog that adds an agent from one. */
export function TemplateHosts() {
  const gallery = useTemplateGalleryOpen();
  const asked = usePendingTemplate() !== null;
  return (
    <>
      {gallery && <AgentGallery />}
      {asked && <AgentInstall />}
    </>
  );
}
