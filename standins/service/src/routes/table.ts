import type { Route } from '../http/route';
import { accountRoutes } from './account';
import { accountDataRoutes } from './account-data';
import { agentPageRoutes } from './agent-pages';
import { agentRoutes } from './agents';
import { attachmentRoutes } from './attachments';
import { boardRoutes } from './board';
import { cardRoutes } from './cards';
import { channelRoutes } from './channels';
import { contextRoutes } from './context';
import { controlRoutes } from './control';
import { deviceRoutes } from './devices';
import { fileRoutes } from './files';
import { legalRoutes } from './legal';
import { mailboxRoutes } from './mailboxes';
import { mcpServerRoutes } from './mcp-servers';
import { memberRoutes } from './members';
import { memoryRoutes } from './memories';
import { messageRoutes } from './messages';
import { moduleRoutes } from './modules';
import { orgRoutes } from './orgs';
import { previewRoutes } from './previews';
import { privacySettingsRoutes } from './privacy-settings';
import { pseudonymRoutes } from './pseudonyms';
import { reminderRoutes } from './reminders';
import { runRoutes } from './runs';
import { runtimeAckRoutes } from './runtime-ack';
import { runtimeRoutes } from './runtimes';
import { screenRoutes } from './screens';
import { securityRoutes } from './security';
import { setupRoutes } from './setup';
import { signInRoutes } from './sign-in';
import { speechRoutes } from './speech';
import { sshKeyRoutes } from './ssh-keys';
import { templateRoutes } from './templates';
import { threadRoutes } from './threads';
import { triggerRoutes } from './triggers';

/** All routes of the service. */
export const routes: readonly Route[] = [
  ...signInRoutes,
  ...accountRoutes,
  ...legalRoutes,
  ...accountDataRoutes,
  ...securityRoutes,
  ...orgRoutes,
  ...memberRoutes,
  ...moduleRoutes,
  ...mcpServerRoutes,
  ...privacySettingsRoutes,
  ...pseudonymRoutes,
  ...runtimeAckRoutes,
  ...deviceRoutes,
  ...agentPageRoutes,
  ...speechRoutes,
  ...templateRoutes,
  ...setupRoutes,
  ...agentRoutes,
  ...channelRoutes,
  ...memoryRoutes,
  ...messageRoutes,
  ...attachmentRoutes,
  ...fileRoutes,
  ...threadRoutes,
  ...runRoutes,
  ...runtimeRoutes,
  ...cardRoutes,
  ...boardRoutes,
  ...contextRoutes,
  ...previewRoutes,
  ...screenRoutes,
  ...triggerRoutes,
  ...reminderRoutes,
  ...mailboxRoutes,
  ...sshKeyRoutes,
  ...controlRoutes,
];
