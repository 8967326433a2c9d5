import { register } from "@/nuvel/core/registry";
import { get, post } from "../core/ajax";
import { paths } from "../core/paths";

interface PreferencesRecord {
  readonly acceptTracking: boolean;
}

export class UserPreferences {
  static {
    register(this, "qem.user.UserPreferences");
  }

  constructor(private readonly acceptTracking: boolean) {}

  isAcceptTracking(): boolean {
    return this.acceptTracking;
  }

  static fromObject(record: PreferencesRecord): UserPreferences {
    return new UserPreferences(Boolean(record.acceptTracking));
  }
}

export class UserPreferencesService {
  static {
    register(this, "qem.user.UserPreferencesService");
  }

  loadPreferences(): Promise<UserPreferences> {
    return get(paths.user.preferences, { map: UserPreferences.fromObject });
  }

  saveTrackingPreference(acceptTracking: boolean): Promise<UserPreferences> {
    const map = UserPreferences.fromObject;
    return post(paths.user.preferences, { acceptTracking }, { map });
  }
}

export const userPreferencesService = new UserPreferencesService();
