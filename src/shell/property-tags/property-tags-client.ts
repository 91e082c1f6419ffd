import type { MultilingualText } from '../requests/wire-types';

/** Value from a list that the server manages. */
export interface PropertyTag {
  id: string | number;
  /** value that records store when this tag is chosen; without it, they store the tag's id */
  tagValue?: string | number;
  name?: MultilingualText;
}

/** Server from which the lists are requested. The lists are the same for all users, so the requests contain no
 *  session. */
interface TagSource {
  apiRoot: string;
  trackError(error: unknown): void;
}

/** Requests lists of values by name. If a request fails, the error is reported and the list is empty. */
export class PropertyTagsClient {
  constructor(private readonly source: TagSource) {}

  getTags(name: string): Promise<PropertyTag[]> {
    return this.getTagsFromServer(`getAllPropertyTagsByName/${encodeURIComponent(name)}`);
  }

  getTagsByParentName(parentName: string): Promise<PropertyTag[]> {
    return this.getTagsFromServer(`getAllTagsByParentName?tagParentName=${encodeURIComponent(parentName)}`);
  }

  async getTagsFromServer(path: string): Promise<PropertyTag[]> {
    try {
      const response = await fetch(this.source.apiRoot + path);
      if (response.status !== 200) throw new Error(await response.text());
      return (await response.json()).propertyTags ?? [];
    } catch (error) {
      this.source.trackError(error);
      return [];
    }
  }
}
