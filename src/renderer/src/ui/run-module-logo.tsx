import { currentStep } from 'bolm-ui/runs/sentences';
import type { RunTrace } from 'bolm-ui/runs/trace';
import { ModuleIcon } from './module-icon';

interface RunModuleLogoProps {
  run: RunTrace | null | undefined;
  size?: number;
}

/** The logo of the module that a run is using at the moment. */
export function RunModuleLogo({ run, size = 12 }: RunModuleLogoProps) {
  const module = run && currentStep(run)?.module;
  if (!module) return null;
  return module.startsWith('mcp:') ? (
    <ModuleIcon name={module} size={size} mcpLetter={false} />
  ) : (
    <ModuleIcon name={module} size={size} fallback={null} />
  );
}
