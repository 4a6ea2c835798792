import { cpus, freemem, loadavg, totalmem, uptime } from 'node:os';
import { buildSettings } from '#buildSettings';
import type { LiveStats } from '#wire/admin/live';

/** The computer and the process that answer. */
export function machine(now: number): LiveStats['server'] {
  const { rss, heapUsed } = process.memoryUsage();
  return {
    now,
    version: buildSettings.appVersion,
    loadAvg: loadavg(),
    cpus: cpus().length,
    memTotalBytes: totalmem(),
    memFreeBytes: freemem(),
    processUptimeS: process.uptime(),
    hostUptimeS: uptime(),
    processRssBytes: rss,
    processHeapBytes: heapUsed,
    node: process.versions.node,
  };
}
