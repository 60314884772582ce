/*
 * Shows the courses that the account already knows at once and asks for the current list behind
 * them. A failed request matters only if nothing was known, while a successful one replaces the
 * list. `courses` and `status` change together, and StatusView picks from the status what is
 * shown: progress, error, the empty view or the list.
 */
import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { CourseInfo } from "@/common/model/course_info";
import type { PageStatus } from "@/common/util/page_status";
import { lessonsPageOf, PurchasedCourseWidget } from "@/mine/component/purchased_course_widget";
import { ownCourses } from "@/mine/manager/own_figures";
import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";

/** The courses that the learner owns. Closed with true by those who want to buy one. */
export class PurchasedCoursePage extends SafeState {
  /**
   * An empty list in the account counts as known, since ?? passes on only for null and undefined.
   * `status` below reads this field while it is initialized, so the order of the two matters.
   */
  private courses = UserAccountManager.instance.user?.boughtCourses ?? ownCourses.value ?? [];
  private status: PageStatus = this.courses.length > 0 ? "success" : "loading";

  protected override initState(): void {
    super.initState();
    void this.loadData();
  }

  private async loadData(): Promise<void> {
    // A list that is on the screen stays there during a reload instead of giving way to the
    // progress view.
    if (this.status !== "success") this.setState(() => (this.status = "loading"));
    const courses = await UserAccountManager.instance.getUserBoughtCourses();
    this.setState(() => {
      if (typeof courses === "string") {
        // What is known stays.
        if (this.courses.length === 0) this.status = "error";
        return;
      }
      // Even an empty answer replaces the known courses, and then the empty view appears.
      this.courses = courses;
      this.status = courses.length > 0 ? "success" : "emptyData";
    });
  }

  private open(course: CourseInfo): void {
    const page = lessonsPageOf(course, "mine_course");
    void this.context.navigator.push(new CommonPageRoute({ page }));
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title="已购课程" />
        <Box flex={1} padding={{ bottom: this.padding.bottom }}>
          {this.buildContent()}
        </Box>
      </Column>
    );
  }

  private buildContent(): ReactNode {
    // Without money there is no tab in which to choose a course.
    const { hasCourseTab } = UserAccountManager.instance;
    // Closing with true leaves it to the opener to lead on to the courses. Without the tab the
    // empty view gets no handler.
    const shop = hasCourseTab ? () => this.context.route?.close(true) : undefined;
    // Retrying after an error runs the same loadData as the start. A course without an id takes
    // its position in the list as its key.
    return (
      <StatusView
        status={this.status}
        load={() => this.loadData()}
        empty={() => <EmptyDataSetWidget.noBoughtCourses onPressed={shop} />}
        progressColor={0xffd1d1d1}
        build={() => (
          <ScrollView height="100%">
            {this.courses.map((course, index) => (
              <Box key={course.id ?? index} padding={15}>
                <PurchasedCourseWidget
                  courseInfo={course}
                  needImageBorder
                  onPressed={() => this.open(course)}
                />
              </Box>
            ))}
          </ScrollView>
        )}
      />
    );
  }
}
