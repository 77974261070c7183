// Every service registers itself under its name when its file is read.
import.meta.glob([
  './**/*{Service,Factory,Utils}.ts', './core/{analytics,flags,loading,reporting,rest,storage,throttle}/*.ts',
  './core/constants/orvia_values.ts', './shared/commonUtils/index.ts', '!./**/*.test.ts',
], { eager: true })
