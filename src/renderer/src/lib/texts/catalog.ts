import { texts as account } from '@/account/texts';
import { texts as agentsMail } from '@/agents/mail-texts';
import { texts as agentsSetup } from '@/agents/setup-texts';
import { texts as agents } from '@/agents/texts';
import { texts as agentsWizard } from '@/agents/wizard-texts';
import { texts as app } from '@/app/texts';
import { texts as areasBoard } from '@/areas/board/texts';
import { texts as areasFiles } from '@/areas/files/texts';
import { texts as areasMemory } from '@/areas/memory/texts';
import { texts as areasThreads } from '@/areas/threads/texts';
import { texts as conversation } from '@/conversation/texts';
import { texts as device } from '@/device/texts';
import { texts as frame } from '@/frame/texts';
import { texts as integrationsMcp } from '@/integrations/mcp-texts';
import { texts as integrationsOnepassword } from '@/integrations/onepassword-texts';
import { texts as integrations } from '@/integrations/texts';
import { texts as settingsPrivacy } from '@/settings/privacy-texts';
import { texts as settings } from '@/settings/texts';
import { texts as areas } from '@/ui/area/texts';
import { texts as ui } from '@/ui/texts';
import { texts as voice } from '@/voice/texts';

/** Every feature's texts. German is the reference; what English leaves out reads the same in both. */
const features = [
  account,
  agentsMail,
  agentsSetup,
  agents,
  agentsWizard,
  app,
  areasBoard,
  areasFiles,
  areasMemory,
  areas,
  areasThreads,
  conversation,
  device,
  frame,
  integrationsMcp,
  integrationsOnepassword,
  integrations,
  settingsPrivacy,
  settings,
  ui,
  voice,
];

export type Catalog = Record<'de' | 'en', Record<string, string>>;

export const catalog: Catalog = {
  de: Object.assign({}, ...features.map((texts) => texts.de)),
  en: Object.assign({}, ...features.map((texts) => texts.en)),
};
